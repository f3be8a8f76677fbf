import * as z from 'zod'

// The page's security policy forbids generated code; this must run before the first schema is made.
z.config({ jitless: true })

export { z }

export const tickCount = z.int().nonnegative()
export const signedTickCount = z.int()
export const positiveTickCount = z.int().positive()
export const idText = z.string().min(1)
export const fraction = z.number().min(0).max(1)
export const positiveNumber = z.number().positive()
export const nonNegativeNumber = z.number().nonnegative()
export const numberPair = z.tuple([z.number(), z.number()])

export type RuleIssue = { path: (string | number)[]; message: string }

/** Makes a refinement of a function that lists what is wrong with a whole record. */
export function obeys<Value>(issuesOf: (value: Value) => Iterable<RuleIssue>) {
  return (value: Value, context: z.RefinementCtx<Value>): void => {
    for (const { path, message } of issuesOf(value)) {
      context.addIssue({ code: 'custom', path, message })
    }
  }
}
