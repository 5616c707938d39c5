// Teaches the browser to load parts of the app later.
import 'expo';
import { ctx } from 'expo-router/_ctx';
import { preloadPages } from '@/shell/preloadPages';
import { watchFocus } from '@/ui/keyboard/keyboardFocus';
import { watchHistory } from '@/ui/navigation/browserHistory';

/** Whether a route file belongs to the page that the browser asks for. Layouts always do. */
function isNeeded(file: string): boolean {
  const route = file.replace(/^\.|\/\([^)]+\)|(\/index)?\.\w+$/g, '').replace(/\[\w+\]/g, '[^/]+');
  return route.endsWith('/_layout') || new RegExp(`^${route}/?$`).test(window.location.pathname);
}

async function start() {
  // The page's own parts come before the first drawing. Otherwise React would draw nothing first, and then hold back
  // each layer that arrives for 300 ms.
  await Promise.allSettled(ctx.keys().filter(isNeeded).map(ctx));
  require('expo-router/entry');
  // The way of everybody who signs in.
  preloadPages(['(auth)', 'index', '(client)/(tabs)/home', '(staff)/dashboard', '(admin)/(tabs)/dashboard']);
}

watchHistory();
watchFocus();
void start();
