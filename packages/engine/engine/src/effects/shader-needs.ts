/*
 * Works out which shader programs a frame needs and why some of them cannot be had. Effects and
 * transitions are expanded into programs once per type, and the outcome, good or bad, is kept for
 * the life of the module. The failure list joins those expansion errors with the compile errors
 * that the compositor has recorded.
 */
import type { Compositor, ShaderRequest } from '../compositor/index.ts'
import { transitionProgramIdOf, transitionShaderSource } from '../transitions/index.ts'
import { LOOKUP_PROGRAM } from './colour-lookup.ts'
import { effectPasses, type EffectValues } from './effect-passes.ts'

/** What one frame needs compiled. An effect type has the values of its first effect. */
export type ShaderNeeds = {
  effects: ReadonlyMap<string, EffectValues>
  transitions: ReadonlySet<string>
  lut: boolean
}

export type ShaderFailure = { id: string; message: string }

// Programs do not depend on an effect's values, so one expansion serves the whole page.
const effectProgramCache = new Map<string, ShaderRequest[]>()
const effectExpansionFailures = new Map<string, string>()

/**
 * A failed expansion is stored as an empty list, so it is not tried again on every frame and does
 * not stop the other programs. Its message stays under the same key.
 */
const expandedOnce = (key: string, expand: () => ShaderRequest[]): ShaderRequest[] => {
  if (!effectProgramCache.has(key)) {
    try {
      effectProgramCache.set(key, expand())
    } catch (error) {
      effectExpansionFailures.set(key, error instanceof Error ? error.message : String(error))
      effectProgramCache.set(key, [])
    }
  }
  return effectProgramCache.get(key)!
}

/**
 * The time and size given here affect uniforms, which are thrown away. Keying by id removes
 * repeats: the six passes of a glow become three programs.
 */
const effectProgramsOf = (type: string, values: EffectValues): ShaderRequest[] => {
  const passes = effectPasses(type, values, 0, 1920, 1080)
  return [...new Map(passes.map(({ id, fragment }) => [id, { id, fragment }])).values()]
}

/** Leaves out what is unknown; `listShaderFailures` names it. */
export const buildEffectPrograms = ({
  effects,
  transitions,
  lut,
}: ShaderNeeds): ShaderRequest[] => [
  ...[...effects].flatMap(([type, values]) =>
    expandedOnce(type, () => effectProgramsOf(type, values)),
  ),
  ...[...transitions].flatMap((type) => {
    const id = transitionProgramIdOf(type)
    return expandedOnce(id, () => [{ id, fragment: transitionShaderSource(type) }])
  }),
  ...(lut ? [LOOKUP_PROGRAM] : []),
]

const failuresAmong = (ids: string[], messages: ReadonlyMap<string, string>): ShaderFailure[] =>
  ids.filter((id) => messages.has(id)).map((id) => ({ id, message: messages.get(id)! }))

export const listShaderFailures = (
  compositor: Pick<Compositor, 'failedShaders'>,
  needs: ShaderNeeds,
): ShaderFailure[] => {
  // This call has to come before the failures are read, because it is what fills
  // `effectExpansionFailures` for types not met before. Compile errors go by program id, expansion
  // errors by effect type or transition id.
  const programIds = buildEffectPrograms(needs).map(({ id }) => id)
  const keys = [...needs.effects.keys(), ...[...needs.transitions].map(transitionProgramIdOf)]
  return [
    ...failuresAmong(programIds, compositor.failedShaders),
    ...failuresAmong(keys, effectExpansionFailures),
  ]
}
