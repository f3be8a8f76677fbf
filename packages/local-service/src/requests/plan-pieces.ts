import { askedOf } from './asked.ts'
import type { PlanLine } from './plan-lines.ts'
import type { WantedTopic } from './words/topics.ts'

/** Something that a plan is about, and the line that ends it. */
type PlanPiece = { told: string; end?: PlanLine }

/** What a plan is about where nobody has named anything */
const OPEN = { clips: 'the best moments', edit: 'all of it' }

/** "One of them about the dog", "3 about the cellar" */
function shareOf({ count, isOfSome }: WantedTopic, topics: number): string {
  if (isOfSome) return `${count && count > 1 ? count : 'one'} of them about `
  return count && topics > 1 ? `${count} about ` : ''
}

/** What a plan is about, told so that a later message may strike each piece of it. */
export function planPiecesOf(request: string, isWhole: boolean): PlanPiece[] {
  const { wanted, barred, places, isPauseless, isRetakeless } = askedOf(request)
  const ofAll = wanted.filter(({ isOfSome }) => !isOfSome)
  return [
    ...(ofAll.length === 0 ? [{ told: isWhole ? OPEN.edit : OPEN.clips }] : []),
    ...wanted.map((topic): PlanPiece => ({
      told: `${shareOf(topic, ofAll.length)}${topic.phrase}`,
      end: ['Ending', topic.phrase],
    })),
    ...barred.map(({ phrase }): PlanPiece => ({
      told: `without ${phrase}`,
      end: ['Ending', phrase],
    })),
    ...places.map(({ phrase, isOut }): PlanPiece => ({
      told: `${isOut ? 'without' : 'from'} ${phrase}`,
      end: ['Ending', phrase],
    })),
    ...(isPauseless
      ? [{ told: 'without the pauses', end: ['Keeping', 'pauses'] as PlanLine }]
      : []),
    ...(isRetakeless
      ? [{ told: 'without the bad takes', end: ['Keeping', 'bad takes'] as PlanLine }]
      : []),
  ]
}

/** What a message leaves of a plan. */
type Struck = {
  /** The lines that end what it has struck. */
  ends: PlanLine[]
  /** Nothing was named, and the rest may still be about anything. */
  isOpen: boolean
}

export function struckOf(request: string, isWhole: boolean, struck: string[]): Struck {
  const pieces = planPiecesOf(request, isWhole)
  return {
    ends: pieces.flatMap(({ told, end }) => (end && struck.includes(told) ? [end] : [])),
    isOpen: pieces.some(({ told, end }) => !end && !struck.includes(told)),
  }
}
