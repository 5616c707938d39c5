/** Gives a row or a card a coloured left edge. Unlike a border, a shadow doesn't move the text. */
export function markRow(color: string) {
  return { boxShadow: `inset 3px 0 0 ${color}` };
}
