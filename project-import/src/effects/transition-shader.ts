/*
 * Turns a saved transition into the document's own Transition, or reports why it cannot and
 * returns undefined. The catalogue's defaults come first, saved uniforms replace them by key, and
 * Transition then checks the result as a whole. An unknown uniform is reported and dropped, while
 * an unknown shader or a failed check gives up the transition.
 */
import { secondsToTicks, Transition, type TransitionOverlay } from '@kavrix/editor-document'
import { TRANSITIONS } from '@kavrix/engine/presets'
import type { ReportIssue } from '../issues/index.ts'
import { numberOr, type SavedRecord } from '../saved-values.ts'
import { defaultsOf, refusalOf, savedUniformsOf, uniformKeyOf } from './uniforms.ts'

export function convertTransitionShader(
  saved: SavedRecord,
  path: string,
  report: ReportIssue,
  overlay?: TransitionOverlay,
): Transition | undefined {
  const details = { transitionId: saved.id, shader: saved.transitionId }
  const definition = TRANSITIONS.find(({ id }) => id === saved.transitionId)
  if (!definition) {
    const message = `Unknown transition shader ${String(saved.transitionId)}`
    report({ code: 'unknown-transition-shader', path, message, details })
    return undefined
  }

  const values = new Map(defaultsOf(definition.properties))
  for (const [uniform, value] of savedUniformsOf(saved)) {
    const key = uniformKeyOf(uniform)
    // The defaults double as the list of keys that the shader knows.
    if (values.has(key)) {
      values.set(key, value)
    } else {
      const message = `Unknown ${definition.id} uniform ${uniform}`
      report({
        code: 'unknown-transition-uniform',
        path,
        message,
        details: { ...details, uniform },
      })
    }
  }

  // A 'none' transition gets no shader but keeps its overlay and durations. A duration that is no
  // number goes in as NaN, not as a made-up length.
  const parsed = Transition.safeParse({
    ...(definition.id !== 'none' && {
      shader: { type: definition.id, ...Object.fromEntries(values) },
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
