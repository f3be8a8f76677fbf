const TITLE_LENGTH = 40

export function truncateTitle(text: string): string {
  // By whole characters, so that no emoji is cut in two.
  const characters = [...text]
  if (characters.length <= TITLE_LENGTH) return text
  return `${characters.slice(0, TITLE_LENGTH).join('').trimEnd()}…`
}
