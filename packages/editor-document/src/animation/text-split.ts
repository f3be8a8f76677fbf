import { Easing } from '../keyframes/index.ts'
import { fraction, nonNegativeNumber, numberPair, z } from '../schema.ts'

const percent = z.number().min(0).max(100)
const signedPercent = z.number().min(-100).max(100)
const selectorMode = z.enum(['add', 'subtract', 'intersect', 'min', 'max', 'difference'])

const rangeFields = {
  start: z.number(),
  end: z.number(),
  offset: z.number(),
  amount: percent,
  shape: z.union([
    z.enum(['square', 'ramp_up', 'ramp_down', 'triangle', 'smooth']),
    z.object({ easing: Easing }),
  ]),
  feather: nonNegativeNumber,
  easeLow: percent,
  easeHigh: percent,
  mode: selectorMode,
  order: z.union([z.literal('forward'), z.object({ random: z.object({ seed: z.int() }) })]),
}

/** Weights the elements of a split text by their place; bounds and weights in percent. */
export const RangeSelector = z.object(rangeFields)
export type RangeSelector = z.infer<typeof RangeSelector>

/** Weights the elements of a split text by a noise that changes over time. */
export const WigglySelector = z.object({
  kind: z.literal('wiggly'),
  mode: selectorMode,
  minAmount: signedPercent,
  maxAmount: signedPercent,
  wigglesPerSecond: nonNegativeNumber,
  correlation: percent,
  seed: z.int(),
})
export type WigglySelector = z.infer<typeof WigglySelector>

const ExtraSelector = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('range'), ...rangeFields }),
  WigglySelector,
])
export type ExtraSelector = z.infer<typeof ExtraSelector>

/** Spreads the starts of the elements over a share of the phase. */
export const TextStagger = z.object({
  amount: fraction,
  easing: Easing,
  reverse: z.boolean(),
  loopOffset: z.object({ periods: z.number(), per: z.enum(['index', 'em']) }).optional(),
})
export type TextStagger = z.infer<typeof TextStagger>

export const TextSplit = z.discriminatedUnion('by', [
  z.object({ by: z.literal('whole') }),
  z.object({
    by: z.enum(['line', 'word', 'char']),
    selector: RangeSelector,
    extraSelectors: z.array(ExtraSelector).optional(),
    stagger: TextStagger,
    pivot: z.enum(['self', 'word', 'line', 'all']),
    pivotNudge: numberPair.optional(),
  }),
])
export type TextSplit = z.infer<typeof TextSplit>
