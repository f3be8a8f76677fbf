import type { Word } from '../../english/grammar.ts'
import { type Ability, abilityOf } from '../words/abilities.ts'
import { wantsLength } from '../words/asked-length.ts'
import type { Looks } from '../words/looks.ts'
import type { ClauseReading } from './clause-record.ts'
import { uncountedFormOf } from './counting.ts'

/** What becomes of a video. */
export type Form = 'clips' | 'teaser' | 'summary' | 'edit'

/** Whether a whole video is to be shorter: "get this under a minute". */
export function isShortening(text: string, words: Word[], { length }: Looks): boolean {
  const abilities = words.map(({ plain }) => abilityOf(plain))
  const isOfWhole =
    abilities.includes('video') || words.some(({ plain }) => /^(?:it|this|that)$/.test(plain))
  return !abilities.includes('clip') && (length === 'less' || (isOfWhole && wantsLength(text)))
}

export const impliedFormOf = (isImplied: Partial<Record<Form, boolean>>): Form | undefined =>
  (Object.keys(isImplied) as Form[]).find((form) => isImplied[form])

const PARTS =
  '(?:them|these|those|the (?:\\S+ ){0,3}(?:clips|moments|parts|bits|highlights|scenes|stories))'
/** "Put them together", "stitch the best moments together" */
const JOINED = new RegExp(
  String.raw`\b(?:(?:put|cut|edit|string|glue|stitch|join|merge|combine) ${PARTS}(?: all)? together|(?:stitch|join|merge|combine) ${PARTS})\b`,
  'i',
)

/** What all wishes of a message lead to. */
export function formOf(forms: Ability[], text: string, count = 1): Form | undefined {
  if (forms.length > 0 && JOINED.test(text)) return 'summary'
  const isMade = (form: Ability): boolean => form !== 'edit' && (form !== 'summary' || count === 1)
  // "A teaser of a few short moments"
  const last = forms.findLast((form) => isMade(form) && form !== 'moment') ?? forms.findLast(isMade)
  // Of several teasers, each is a clip.
  if (last === 'teaser' && count > 1) return 'clips'
  if (last === 'teaser' || last === 'summary') return last
  if (last) return 'clips'
  return forms.length > 0 ? 'edit' : undefined
}

/** "Edit the whole video, and make 3 clips of it" */
export function otherFormOf(wishes: ClauseReading[], words: Word[]): Form | undefined {
  const counts = wishes.flatMap((wish) => wish.counts)
  const other = uncountedFormOf(counts, words)
  if (other) return other
  const clipsAt = wishes.findIndex((wish) => wish.counts.some(({ form }) => form === 'clip'))
  const isWholeEdit = ({ forms, isWhole }: ClauseReading, at: number): boolean =>
    at !== clipsAt && isWhole && !forms.includes('clip')
  const isAlso = words.some(({ plain }) => /^(?:and|plus|also|then)$/.test(plain))
  return clipsAt >= 0 && isAlso && wishes.some(isWholeEdit) ? 'edit' : undefined
}
