const SMILEY = String.raw`\p{Extended_Pictographic}[\p{Emoji_Modifier}\u{FE0F}\u{200D}]*`
const QUOTED_OR_SMILEYS = new RegExp(
  String.raw`["“][^"”]*["”]|(?<end>\S?)\s*${SMILEY}(?:\s*${SMILEY})*(?=\s+[\p{L}\d])`,
  'gu',
)

/** "Something exciting instead 🔥 and the hose shorter" has a comma where people rest; what they quote keeps its smileys. */
export const withSmileysAsPauses = (text: string): string =>
  text.replaceAll(QUOTED_OR_SMILEYS, (words, ...all) => {
    const { end } = all.at(-1) as Record<string, string | undefined>
    if (end === undefined) return words
    return end === '' || /[.,;:!?]/.test(end) ? end : `${end},`
  })
