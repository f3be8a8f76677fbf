import type { MessageReading, Subject } from '@kavrix/request-reader'

/** What may be cut out wherever it stands, and how a plan tells that */
const CUTS: [subject: Subject, piece: string][] = [
  ['tight', 'without the pauses'],
  ['takes', 'without the bad takes'],
]
const REMOVING =
  /(?<!(?:n['’]t|\b(?:not|never|need to)) )\b(?:remove|cut|take|drop|delete|get rid|lose|clean|without|no(?! need))\b/i

/** Whoever wants these wants each sentence once; not "the best one to take" or "her best takes on politics". */
const BEST_TAKES =
  /\b(?:best|better|good|strongest|cleanest)(?: [^,.!?\n]*\b(?:all|both|each|every|my|of|the|these|those|two|three|four|five|six|\d+))? takes?\b(?! on\b)/i

/**
 * "Remove the bad takes" asks for that by itself. Beside a plan that says so already it is easily taken
 * to strike it, and beside others it goes unheard.
 */
export function withCutsAsked(
  reading: MessageReading,
  text: string,
  readAlone: () => MessageReading | undefined,
): MessageReading {
  const subjects: Subject[] = REMOVING.test(text) ? [...(readAlone()?.subjects ?? [])] : []
  if (BEST_TAKES.test(text) && !reading.acts.includes('ask')) subjects.push('takes')
  if (subjects.length === 0) return reading
  const asked = CUTS.filter(([subject]) => subjects.includes(subject))
  return {
    ...reading,
    subjects: [...new Set([...reading.subjects, ...asked.map(([subject]) => subject)])],
    struck: reading.struck.filter((piece) => !asked.some(([, told]) => told === piece)),
  }
}
