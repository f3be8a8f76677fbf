import type { MarkedPassage } from '@kavrix/request-reader'

/** Whoever speaks in a film, by the name that a plan gives them until it knows their names */
export const EACH_SPEAKER = 'each speaker'

const PER_SPEAKER =
  /\b(?:per|each|every)(?: (?:one )?of the)? (?:speaker|speech|person|guest|people)s?\b/i

/** "One clip per speaker": who that is, only the film tells. */
export function withEachSpeaker(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const each = passages.findIndex(({ mark }) => mark === 'each')
  const isNamed = passages.some(({ mark }) => mark === 'wanted')
  const start = whole.search(PER_SPEAKER)
  if (each < 0 || isNamed || start < 0) return passages
  const speakers = {
    mark: 'wanted',
    text: EACH_SPEAKER,
    start,
    likelihood: 1,
    contrary: 0,
  } as const
  return passages.toSpliced(each + 1, 0, speakers)
}
