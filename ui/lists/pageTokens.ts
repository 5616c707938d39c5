export type PageToken = number | 'left-ellipsis' | 'right-ellipsis';

/** Up to five pages stand in full; of more, the first, the last and those around the current one. */
export function buildPageTokens(currentPage: number, totalPages: number): PageToken[] {
  if (totalPages <= 5) return Array.from({ length: totalPages }, (_, index) => index + 1);

  const from = Math.max(2, currentPage - 1);
  const to = Math.min(totalPages - 1, currentPage + 1);
  const tokens: PageToken[] = [1];
  if (from > 2) tokens.push('left-ellipsis');
  for (let page = from; page <= to; page += 1) tokens.push(page);
  if (to < totalPages - 1) tokens.push('right-ellipsis');
  tokens.push(totalPages);
  return tokens;
}
