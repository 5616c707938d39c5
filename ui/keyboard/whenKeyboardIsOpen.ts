/** Android and browsers scroll to a field by themselves when the keyboard would cover it. */
export function whenKeyboardIsOpen(_show: () => void) {}
