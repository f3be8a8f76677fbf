import type { ClipSet } from '@kavrix/service-records'

/** "Bring it back at the end", but not "the joke back at the end of the ring one" */
const AT_EDGE =
  /\bback(?: in)?,? (?:(?:right|but|please) )*(?:at the (?:very )?(?:(end|bottom)|start|beginning|front|top)|as the (?:very )?(?:(last)|first)(?: one| clip)?)\b(?! of\b)/i

/** With those that come back at the end or the beginning, where a message says that of them */
export function atEdgeSaid(set: ClipSet, back: ClipSet, text: string): ClipSet {
  const edge = AT_EDGE.exec(text)
  if (!edge) return set
  const ids = set.filter((id) => back.includes(id))
  const others = set.filter((id) => !back.includes(id))
  return (edge[1] ?? edge[2]) ? [...others, ...ids] : [...ids, ...others]
}
