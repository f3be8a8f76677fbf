import type { MessageReading, Subject } from '@kavrix/request-reader'

/** What may be cut out wherever it stands, and how a plan tells that */
const CUTS: [subject: Subject, piece: string][] = [
  ['tight', 'without the pauses'],
  ['takes', 'without the bad takes'],
]
const REMOVING =
  /(?<!(?:n['’]t|\b(?:not|never|need to)) )\b(?:remove|cut|take|drop|delete|get rid|lose|clean|without|no(?! need))\b/i

/**
 * "Remove the bad takes" asks for that by itself. Beside a plan that says so already it is easily taken
 * to strike it, and beside others it goes unheard.
 */
export function withCutsAsked(
  reading: MessageReading,
  text: string,
  readAlone: () => MessageReading | undefined,
): MessageReading {
  if (!REMOVING.test(text)) return reading
  const subjects = readAlone()?.subjects ?? []
  const asked = CUTS.filter(([subject]) => subjects.includes(subject))
  return {
    ...reading,
    subjects: [...new Set([...reading.subjects, ...asked.map(([subject]) => subject)])],
    struck: reading.struck.filter((piece) => !asked.some(([, told]) => told === piece)),
  }
}
