import { ctx } from 'expo-router/_ctx';

const whenIdle = window.requestIdleCallback ?? ((action: () => void) => setTimeout(action, 200));

/** Loads the pages of these folders while nobody waits for anything, so that they open at once. */
export function preloadPages(folders: string[]) {
  // The development server would have to build them all.
  if (__DEV__) return;
  const files = ctx.keys().filter((file) => folders.some((folder) => file.startsWith(`./${folder}`)));
  const loadNext = () => {
    const file = files.shift();
    // What can't be loaded now is loaded when it is opened.
    if (file)
      Promise.resolve(ctx(file)).then(
        () => whenIdle(loadNext),
        () => {},
      );
  };
  whenIdle(loadNext);
}
