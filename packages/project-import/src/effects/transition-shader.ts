/*
 * Turns one saved transition record into a `Transition` of the editor document, or reports why it
 * cannot and returns undefined. The catalogue's defaults come first, the saved uniforms are laid
 * over them, and the schema judges the result.
 */
import { secondsToTicks, Transition, type TransitionOverlay } from '@kavrix/editor-document'
import { TRANSITION_DEFAULTS, uniformKeyOf } from '@kavrix/engine/catalogue'

import type { ReportIssue } from '../issues/index.ts'
import { numberOr, ownValue, type SavedRecord } from '../saved-values.ts'
import { refusalOf, savedUniformsOf } from './uniforms.ts'

export function convertTransitionShader(
  saved: SavedRecord,
  path: string,
  report: ReportIssue,
  overlay?: TransitionOverlay,
): Transition | undefined {
  const details = { transitionId: saved.id, shader: saved.transitionId }
  const type = String(saved.transitionId)
  // `none` gets an empty object, which is truthy and so passes the check below. It also has no
  // keys, so a uniform saved with it is reported as unknown.
  const defaults = type === 'none' ? {} : ownValue(TRANSITION_DEFAULTS, type)
  if (!defaults) {
    const message = `Unknown transition shader ${type}`
    report({ code: 'unknown-transition-shader', path, message, details })
    return undefined
  }

  const values = new Map<string, unknown>(Object.entries(defaults))
  for (const [uniform, value] of savedUniformsOf(saved)) {
    const key = uniformKeyOf(uniform)
    // The defaults decide which keys exist. A uniform outside them is reported and dropped, and
    // the conversion goes on without it.
    if (values.has(key)) {
      values.set(key, value)
    } else {
      const message = `Unknown ${type} uniform ${uniform}`
      report({
        code: 'unknown-transition-uniform',
        path,
        message,
        details: { ...details, uniform },
      })
    }
  }

  const parsed = Transition.safeParse({
    ...(type !== 'none' && {
      shader: { type, ...Object.fromEntries(values) },
    }),
    ...(overlay && { overlay }),
    beforeTicks: secondsToTicks(numberOr(saved.inDuration, NaN)),
    afterTicks: secondsToTicks(numberOr(saved.outDuration, NaN)),
  })
  if (parsed.success) return parsed.data
  const message = `Invalid transition: ${refusalOf(parsed.error)}`
  report({ code: 'invalid-transition', path, message, details })
  return undefined
}
