import { type GivenName, isMood } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { GivenTitle } from './titled.ts'

/** What a title is to tell: "something with the bees", but not "something funny" */
const TOLD = /\b(?:with|about|after|mentioning)\b(?<topic>.+)$/is
const SHORTER = /\bshort|\bnot (?:so|that|too|as) long/i

/**
 * What a clip may be called that is to have another title, the best first: lines that somebody says in it, and that tell
 * what is wanted of them
 */
export function titlesFound(
  { projectId, title }: GivenTitle,
  { like = '' }: Pick<GivenName, 'like'>,
  facts: Facts,
): string[] {
  const topic = TOLD.exec(like)?.groups!.topic ?? ''
  const stems = isMood(topic) ? [] : tellingIn(topic)
  const fits = (line: string): boolean => {
    const told = tellingIn(line)
    const isTold = stems.length === 0 || stems.some((stem) => told.includes(stem))
    return isTold && line !== title && !(SHORTER.test(like) && line.length >= title.length)
  }
  return [...new Set(facts.partsOf(projectId).flatMap(facts.titlesWithin))].filter(fits)
}
