/**
 * Has screen readers say that a control can't be chosen, though it can have the focus. In browsers React Native's
 * `Pressable` drops its `aria-disabled`.
 */
export function markUnavailable(control: HTMLElement | null, isUnavailable: boolean) {
  control?.setAttribute('aria-disabled', String(isUnavailable));
}
