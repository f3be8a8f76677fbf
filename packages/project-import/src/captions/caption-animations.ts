/*
 * Goes through the word entry, the line entry and the loop in that order and gathers their
 * animations and issues in two lists. Each is handled in its own try block, so that a bad one is
 * reported and left out while the others still come through. Nothing is thrown for an unknown name
 * or an invalid setting.
 */
import type { CaptionAnimation } from '@kavrix/editor-document'

import { errorMessageOf, type ImportIssue } from '../issues/index.ts'
import { recordOrEmpty } from '../saved-values.ts'
import { entryAnimationsOf } from './entry-animations.ts'
import { loopAnimationsOf } from './loop-animations.ts'

/** The word entry, the line entry and the loop that a caption configuration names. */
export function convertCaptionAnimations(
  stored: unknown,
  configPath: string,
): { animations: CaptionAnimation[]; issues: ImportIssue[] } {
  const config = recordOrEmpty(stored)
  const animations: CaptionAnimation[] = []
  const issues: ImportIssue[] = []
  for (const trigger of ['word', 'line', 'loop'] as const) {
    const name = config[`${trigger}Animation`] ?? 'none'
    if (name === 'none') continue
    const place = { path: `${configPath}.${trigger}Animation`, details: { trigger, name } }
    try {
      const isLoop = trigger === 'loop'
      const named = isLoop
        ? loopAnimationsOf(config, name)
        : entryAnimationsOf(config, trigger, name)
      // Only undefined stands for an unknown name. An empty list passes as known, as for a wave
      // with an amplitude of zero, and raises no issue.
      if (named) {
        animations.push(...named)
      } else {
        const message = `Unknown caption ${isLoop ? 'loop' : 'entry'} animation ${name}`
        issues.push({ code: 'unknown-caption-animation', message, ...place })
      }
    } catch (error) {
      const message = `${errorMessageOf(error)}; ${trigger} animation omitted`
      issues.push({ code: 'invalid-caption-animation', message, ...place })
    }
  }
  return { animations, issues }
}
