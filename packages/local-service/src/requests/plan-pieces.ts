import { tellingStemsIn } from '../english/words.ts'
import { askedOf } from './asked.ts'
import { CUTS, type PlanLine } from './plan-lines.ts'
import type { Reading } from './reading.ts'
import { inDigits } from './words/numbers.ts'
import type { WantedTopic } from './words/topics.ts'

/** Something that a plan is about, and the line that ends it; what is to stay out is a topic or a part of the video. */
type PlanPiece = { told: string; end?: PlanLine; refuses?: 'topic' | 'place' }

/** What a plan is about where nobody has named anything */
const OPEN = { clips: 'the best moments', edit: 'all of it' }

/** "One of them about the dog", "3 about the cellar"; of a list, each thing has a clip of its own. */
function shareOf({ count, isOfSome }: WantedTopic, ofAll: WantedTopic[]): string {
  if (isOfSome) return `${count && count > 1 ? count : 'one'} of them about `
  const isList = ofAll.every((topic) => topic.count === 1)
  return count && ofAll.length > 1 && !isList ? `${count} about ` : ''
}

/** What a plan is about, told so that a later message may strike each piece of it. */
export function planPiecesOf(request: string, isWhole: boolean): PlanPiece[] {
  const asked = askedOf(request)
  const { wanted, barred, places } = asked
  const ofAll = wanted.filter(({ isOfSome }) => !isOfSome)
  return [
    ...(ofAll.length === 0 ? [{ told: isWhole ? OPEN.edit : OPEN.clips }] : []),
    ...wanted.map((topic): PlanPiece => ({
      told: `${shareOf(topic, ofAll)}${topic.phrase}`,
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

export function struckOf(request: string, isWhole: boolean, said: Message): Struck {
  const pieces = planPiecesOf(request, isWhole)
  const struck = pieces.filter(({ told }) => said.struck.includes(told))
  const endsOf = (all: PlanPiece[]): PlanLine[] => all.flatMap(({ end }) => (end ? [end] : []))
  return {
    ends: endsOf(struck.filter(({ refuses }) => !refuses)),
    letIn: endsOf(struck.filter((piece) => piece.refuses && letsIn(said, piece))),
    isOpen: pieces.some((piece) => !piece.end && !struck.includes(piece)),
  }
}
