/*
 * Turns the fade curve name stored in an older project into an easing of the document. A name
 * either has an easing, is known to have none, or is unknown. The last two cases go to the
 * caller's report callback instead of throwing, so an import can carry on past a bad fade.
 */
import type { Easing } from '@kavrix/editor-document'

/** The older editor stored the curve names of ffmpeg's fade filter. */
const FADE_CURVE_EASINGS: Readonly<Record<string, Easing | undefined>> = {
  tri: 'linear',
  qsin: { curve: 'sine', direction: 'out' },
  hsin: { curve: 'sine', direction: 'inOut' },
  qsin2: { curve: 'sine', direction: 'inOut' },
  qua: { curve: 'power', power: 1, direction: 'in' },
  ipar: { curve: 'power', power: 1, direction: 'out' },
  cub: { curve: 'power', power: 2, direction: 'in' },
  desi: { curve: 'power', power: 2, direction: 'inOut' },
  quat: { curve: 'power', power: 3, direction: 'in' },
  nofade: undefined,
}

/**
 * Kept apart from the table so that a known curve still fades, linearly, while an unknown name
 * loses its fade.
 */
const UNREPRESENTABLE_FADE_CURVES: ReadonlySet<string> = new Set([
  'esin',
  'log',
  'squ',
  'cbr',
  'par',
  'exp',
  'iqsin',
  'ihsin',
  'dese',
  'losi',
  'sinc',
  'isinc',
  'quatr',
  'hsin2',
])

export type FadeCurveIssue = {
  code: 'fade-curve-unrepresentable' | 'unknown-fade-curve'
  message: string
}

/** Nothing means that the clip does not fade. */
export function convertFadeCurve(
  curve: unknown,
  report: (issue: FadeCurveIssue) => void,
): Easing | undefined {
  const name = String(curve)
  // An own-key test is needed because "nofade" is present with the value undefined: a plain lookup
  // could not tell it from an unknown name, and would find inherited names such as "toString".
  if (Object.hasOwn(FADE_CURVE_EASINGS, name)) return FADE_CURVE_EASINGS[name]
  if (UNREPRESENTABLE_FADE_CURVES.has(name)) {
    report({
      code: 'fade-curve-unrepresentable',
      message: `Fade curve ${name} has no easing; faded linearly`,
    })
    return 'linear'
  }
  report({ code: 'unknown-fade-curve', message: `Unknown fade curve ${name}; fade dropped` })
  return undefined
}
