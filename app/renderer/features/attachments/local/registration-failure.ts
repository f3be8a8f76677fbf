import type { AttachmentFailureCode } from '../local-attachment.ts'

/** The desktop library passes on what the system and the media tools say. */
const REASONS: readonly [words: RegExp, code: AttachmentFailureCode][] = [
  [/no space left on device|disk quota exceeded/i, 'disk-full'],
  [/no such file|no file has this mark/i, 'original-missing'],
  [/invalid data found/i, 'damaged'],
]

/** What the person can do about a file that the desktop library did not take. */
export function registrationFailureOf(reason: unknown): AttachmentFailureCode {
  return REASONS.find(([words]) => words.test(String(reason)))?.[1] ?? 'not-registered'
}
