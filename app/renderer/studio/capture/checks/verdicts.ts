/*
 * Turns the separate verdicts on picture, light, sound and movement into one uniform list, and
 * picks from it the one problem worth telling the user about.
 */
import type { FramingVerdict, MovementVerdict } from './framing.ts'
import type { LightVerdict } from './light.ts'
import type { AudioVerdict } from './sound.ts'

export type Verdicts = {
  framing: FramingVerdict
  light: LightVerdict | 'pending'
  audio: AudioVerdict | 'pending'
  movement: MovementVerdict | 'pending'
}

/**
 * A union with one member per check, so testing the id also narrows the verdict's type.
 */
export type SetupCheck = {
  [Id in keyof Verdicts]: { id: Id; verdict: Verdicts[Id]; isOk: boolean }
}[keyof Verdicts]

/**
 * With quiet sound and a dark face at once, the sound is reported first.
 */
const CHECK_PRIORITY = ['audio', 'framing', 'light', 'movement'] as const

/**
 * Movement passes while it is pending, whereas pending light or sound is not yet ok.
 */
export function checksOf({ framing, light, audio, movement }: Verdicts): SetupCheck[] {
  return [
    { id: 'framing', verdict: framing, isOk: framing === 'good' },
    { id: 'light', verdict: light, isOk: light === 'good' },
    { id: 'audio', verdict: audio, isOk: audio === 'good' },
    { id: 'movement', verdict: movement, isOk: movement !== 'moving' },
  ]
}

/** Without face tracking, nobody knows whether the face is in the frame. */
export function firstFailingCheck(
  checks: readonly SetupCheck[],
  isTrackingFaces: boolean,
): SetupCheck | undefined {
  // A pending check is no problem to report, even where its isOk is false.
  const failing = checks.filter(
    ({ id, isOk, verdict }) =>
      !isOk && verdict !== 'pending' && (id !== 'framing' || isTrackingFaces),
  )
  return CHECK_PRIORITY.flatMap((wanted) => failing.filter(({ id }) => id === wanted))[0]
}
