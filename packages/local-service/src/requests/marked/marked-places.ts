import type { MarkedPassage } from '@kavrix/request-reader'

import { type Place, placesNamed } from './film-parts.ts'

/** What stands beside a place and is nothing without it: "the part from", "skip … and". */
const OUT_BEFORE =
  /\b(?:cut|trim|chop|take|leave|skip|ignore|avoid|remove|drop|lose|delete|shave|without|except(?: for)?|apart from|but|not|no|don't (?:use|take|show|want|need|include)|do not (?:use|take|show|want|need|include)|get rid of)(?: (?:out|off|away|from|me|please|anything|everything|the (?:part|bit|stuff|piece|section)))*\s*$/i
const OUT_AFTER =
  /^\s*(?:(?:off|out|away)\b|(?:can|could|should|must|has to|have to|needs? to) (?:go|be (?:cut|left|taken) (?:out|off|away))\b)/i
const PART_BEFORE =
  /\b(?:the|that|this|a|only the|just the) (?:part|bit|piece|section|stretch|segment|stuff)\s*$/i
const AND_AFTER = /^\s*,?\s*(?:and|then|but)\b\s*/i

/** Who asks for a part leaves no doubt; "the first minute is just small talk" only tells of it. */
const DOUBTFUL = 0.25
const isLeftOut = ({ mark, contrary }: MarkedPassage): boolean =>
  mark === 'leftOut' || contrary > DOUBTFUL

/** The places that a message names, and what else it says: no other reader is to claim them. */
export function withoutPlaces(message: string, passages: MarkedPassage[]) {
  const marked = passages.filter(({ mark }) => mark === 'from' || mark === 'leftOut')
  const together = marked.map(({ text }) => text).join('; ')
  const named = marked.map((passage) => ({
    passage,
    places: placesNamed(passage.text, isLeftOut(passage), together),
  }))
  let rest = message
  for (const { passage, places } of named.toReversed()) {
    const at = rest.lastIndexOf(passage.text)
    if (places.length === 0 || at < 0) continue
    const before = rest.slice(0, at)
    const behind = rest.slice(at + passage.text.length)
    rest = places[0]!.isOut
      ? before.replace(OUT_BEFORE, '') + behind.replace(OUT_AFTER, '').replace(AND_AFTER, ' ')
      : before.replace(PART_BEFORE, '') + behind
  }
  return {
    places: named.flatMap(({ places }): Place[] => places),
    rest: rest.replaceAll(/\s{2,}/g, ' ').trim(),
  }
}
