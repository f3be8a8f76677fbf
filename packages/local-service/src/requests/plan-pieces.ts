import type { Present } from '@kavrix/request-reader'

import { tellingStemsIn } from '../english/words.ts'
import { askedOf } from './asked.ts'
import { type Share, sharesOf } from './clip-shares.ts'
import { CUTS, type PlanLine } from './plan-lines.ts'
import type { Reading } from './reading.ts'
import { inDigits } from './words/numbers.ts'
import type { WantedTopic } from './words/topics.ts'

/** Something that a plan is about, and the line that ends it; what is to stay out is a topic or a part of the video. */
type PlanPiece = { told: string; end?: PlanLine; refuses?: 'topic' | 'place' }

/** What a plan is about where nobody has named anything */
const OPEN = { clips: 'the best moments', edit: 'all of it' }

/** "One of them about the dog", "3 about the cellar"; of a list, each thing has a clip of its own. */
function topicTold({ count, phrase, like }: WantedTopic, shares: Share[]): string {
  const about = like ? phrase : `about ${phrase}`
  const own = shares.find(
    ({ topics: [topic, ...others] }) => topic?.phrase === phrase && !others[0],
  )
  if (!count || !own || shares.every((share) => share.count === 1)) return phrase
  const isOfSome = shares.some(({ topics }) => topics.every((topic) => !topic.count))
  return isOfSome
    ? `${own.count > 1 ? own.count : 'one'} of them ${about}`
    : `${own.count} ${about}`
}

type Planned = Pick<Present, 'form' | 'count'>

/** What a plan is about, told so that a later message may strike each piece of it. */
export function planPiecesOf(request: string, { form, count }: Planned): PlanPiece[] {
  const asked = askedOf(request)
  const { wanted, barred, places } = asked
  const shares = sharesOf(wanted, (form === 'clips' && count) || Infinity)
  const isOpen = wanted.length === 0 || shares.some(({ topics }) => topics.length === 0)
  return [
    ...(isOpen ? [{ told: form === 'edit' ? OPEN.edit : OPEN.clips }] : []),
    ...wanted.map((topic): PlanPiece => ({
      told: topicTold(topic, shares),
      end: ['Ending', topic.phrase],
    })),
    ...barred.map(({ phrase }): PlanPiece => ({
      told: `without ${phrase}`,
      end: ['Ending', phrase],
      refuses: 'topic',
    })),
    ...places.map(({ phrase, isOut }): PlanPiece => ({
      told: `${isOut ? 'without' : 'from'} ${phrase}`,
      end: ['Ending', phrase],
      ...(isOut && { refuses: 'place' }),
    })),
    ...Object.entries(CUTS).flatMap(([name, isOut]): PlanPiece[] =>
      asked[isOut] ? [{ told: `without the ${name}`, end: ['Keeping', name] }] : [],
    ),
  ]
}

type Message = Pick<Reading, 'text' | 'struck' | 'passages'>

/**
 * Whether a message lets in what was to stay out: it wants that very topic, or names that part of
 * the video. Beside anything else, a refusal that is struck was misread, and nobody would notice
 * before it is shown.
 */
function letsIn({ text, passages }: Message, { refuses, end }: PlanPiece): boolean {
  const refused = tellingStemsIn(end?.[1] ?? '')
  const said = tellingStemsIn(inDigits(text))
  if (refuses === 'place') return refused.every((stem) => said.includes(stem))
  const names = (stems: string[]): boolean => stems.some((stem) => refused.includes(stem))
  // "The vicar laughed about it, put him back" says nothing else.
  if (passages.length === 0) return true
  return passages.some((each) => {
    const wanted = each.mark === 'wanted' ? tellingStemsIn(each.text) : undefined
    // "Oskar's mum called, he can be in it"
    return wanted && names(wanted.length > 0 ? wanted : said)
  })
}

/** What a message leaves of a plan. */
type Struck = {
  /** The lines that end what it was about. */
  ends: PlanLine[]
  /** Those that end what was to stay out. */
  letIn: PlanLine[]
  /** Nothing was named, and the rest may still be about anything. */
  isOpen: boolean
}

export function struckOf(request: string, plan: Planned, said: Message): Struck {
  const pieces = planPiecesOf(request, plan)
  const struck = pieces.filter(({ told }) => said.struck.includes(told))
  const endsOf = (all: PlanPiece[]): PlanLine[] => all.flatMap(({ end }) => (end ? [end] : []))
  return {
    ends: endsOf(struck.filter(({ refuses }) => !refuses)),
    letIn: endsOf(struck.filter((piece) => piece.refuses && letsIn(said, piece))),
    isOpen: pieces.some((piece) => !piece.end && !struck.includes(piece)),
  }
}
