import { AccessibilityInfo } from 'react-native';

let isReduced = false;

function note(answer: boolean) {
  isReduced = answer;
}

AccessibilityInfo.isReduceMotionEnabled().then(note, () => undefined);
AccessibilityInfo.addEventListener('reduceMotionChanged', note);

/** Whether the user has asked the system for less motion; false until the system has answered. */
export function isMotionReduced(): boolean {
  return isReduced;
}
