/** Said to oneself or to whoever films, wherever it comes; "I was sorry" belongs to the story. */
const ANYWHERE =
  /(?<!\b(?:['’]m|am|are|is|was|were|be|been|feel|felt|so|very|say|said|really) )\b(?:sorry|oops|whoops)\b|\bwait, (?=(?:no|that['’]s|that was|I|let|what|where)\b)|(?:\bno\W+)*(?:\bI (?:think|guess)\W+)?\bthe (?:first|last|other|old) (?:one|take|time|version) (?:was|is) (?:\w+ ){0,2}(?:better|best|good|fine|right)\b/i
/** "Wait" and "let me" begin many sentences that are meant for the viewer. */
const BETWEEN =
  /(?<=(?:^|[,.…–-] ))(?:(?:wait|hang on|hold on|damn|shit|cut)(?=[,.!?…])|no(?=\W+(?:no|wait|I|that['’]s|that was|this is)\b)|where was I\b|what was (?:it|that|I)\b|let me (?:see|check|think|start|try|do (?:it|that)|say (?:it|that))\b)/i

/** All that is said to start over */
const REMARK =
  /^(?:(?:oh|oops|no|okay|ok|um|uh|sorry|wait|again|cut)\b\W*)+$|^(?:\w+\W+){0,3}(?:start|try|say|do) (?:(?:that|it|this|over|all) )*again\W*$|^(?:\w+\W+){0,2}from (?:\w+ ){1,3}again\W*$|^(?:\w+\W+){0,2}(?:one more time|once more|take (?:two|three|four|\d))\W*$/i

const textOf = (words: readonly { text: string }[]): string =>
  words.map(({ text }) => text).join(' ')

/** The word at which somebody stops telling, and begins to speak of the recording. */
export function asideIn(words: readonly { text: string }[]): number | undefined {
  const text = textOf(words)
  const starts = [ANYWHERE, BETWEEN].flatMap((aside) => aside.exec(text)?.index ?? [])
  return starts.length > 0 ? text.slice(0, Math.min(...starts)).split(' ').length - 1 : undefined
}

export const isRemark = (words: readonly { text: string }[]): boolean =>
  asideIn(words) === 0 || REMARK.test(textOf(words))
