import { partsTogether } from '@kavrix/service-records'

import type { JoinedClip } from '../../../runs/brief.ts'
import { type ShownPart, toldPartsOf } from '../../../runs/record/taken.ts'
import { clipCutsIn, type NamedClips } from '../clip-cuts/clip-cuts.ts'
import type { SpokenClip } from '../clip-cuts/cut-told.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import type { Facts } from '../facts.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Pieces } from './pieces-known.ts'

/** What speaks of the sentences in a story, and not of all of it: "without the line about the tea", "leave out that he sang" */
const OF_SENTENCES =
  /[^.!?;,]*(?:\b(?:sentences?|remarks?|(?:the|that|his|her|last|first) (?:lines?|words?)|where (?:he|she|it|they|i|we)|(?:out|without|skip|cut|drop) (?:that|how|when) (?:he|she|it|they|i|we)|(?:bit|part)s? about [^.!?;,]+ (?:being|having|getting))\b|“)[^.!?;,]*(?:(?:, (?:the|that) [^.!?;,]+)?, (?:i|we) (?:need|want|miss) (?:that|it)\b[^.!?;,]*)?/gi

/** A text without what it says of sentences, and that by itself */
export function partedBySentences(text: string): { left: string; ofSentences: string } {
  const said = (text.match(OF_SENTENCES) ?? []).map((words) =>
    words.replace(/ (?:in|of|from)\s*$/i, ''),
  )
  const left = text.replaceAll(OF_SENTENCES, (words) => ' '.repeat(words.length))
  return { left, ofSentences: said.join('. ') }
}

const OF = /\b(?:of|from)(?: the| my)?\s*$/i
/** "The goat without the last sentence", "the goat part misses its last sentence" */
const WITHOUT =
  /^(?: (?:story|part|bit|one|clip))?,? (?:but )?(?:(?:still|really) )?(?:without|minus|with|miss(?:es)?|lacks?|needs?|(?:has|is) (?:lost|missing))\b/i
const LAST = /\b(?:last|end|ending|final)\b/i
const FIRST = /\b(?:first|beginning|opening|start)\b/i

const COUNTED = /\b(?:first|opening|last|final|closing) (?:\w+ )?(?:sentence|line)s?\b/i

/** The stories whose sentences a text counts or names, "the last one of the goat"; of all, the end is that of the last one */
function namesIn(text: string, shown: number[], { names }: Pieces): NamedClips {
  const own = clausesSaid(text)
    .flatMap((clause) => namesSaidIn(clause, names))
    .flatMap(({ text: words, start }): NamedClips => {
      const end = start + words.length
      const isOfStory = OF.test(text.slice(0, start)) || WITHOUT.test(text.slice(end))
      const [place, other] = isOfStory ? placesNamed(words, names) : []
      const at = place === undefined || other !== undefined ? -1 : shown.indexOf(place)
      return at < 0 ? [] : [{ start, end, projectIds: [String(at)] }]
    })
  if (own.length > 0) return own
  const edge = LAST.test(text) ? shown.length - 1 : FIRST.test(text) ? 0 : undefined
  return edge === undefined ? [] : [{ start: 0, end: 0, projectIds: [String(edge)] }]
}

/** What a clip shows of these stories, once a text has told which of their sentences; nothing where nobody says those */
export function withSentencesCut(
  text: string,
  shown: number[],
  pieces: Pieces,
  facts: Facts,
): { joins: JoinedClip[]; told: string } | undefined {
  const joins = shown.map((at) => pieces.joins[at]!)
  const clips = joins.map(({ parts }, at): SpokenClip => {
    const spoken = parts.length > 0 ? facts.spokenAround(toldPartsOf(parts)) : undefined
    const sentences = (spoken ?? []).filter(({ isBeyond }) => !isBeyond)
    return { projectId: String(at), name: '', sentences, isSpokenOf: true }
  })
  if (clips.some(({ sentences }) => sentences.length === 0)) return undefined
  const { cuts, isSame } = clipCutsIn(text, clips, namesIn(text, shown, pieces))
  // Who names or counts a sentence that is there wants nothing else.
  if (isSame) return cuts.length > 0 || COUNTED.test(text) ? { joins, told: '' } : undefined
  const cut = joins.map((join, at): JoinedClip => {
    const own = cuts.find(({ projectId }) => projectId === String(at))?.cut
    const { mediaId } = join.parts[0]!
    const parts = own?.parts.map((part): ShownPart => ({ mediaId, ...part }))
    return parts ? { ...join, parts: partsTogether([parts]) } : join
  })
  return { joins: cut, told: cuts.map((each) => each.cut.told).join(', ') }
}
