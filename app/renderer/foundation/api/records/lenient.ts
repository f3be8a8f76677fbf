import { z } from 'zod'

/** A list whose elements are dropped one by one when they don't match. */
export function listOfMatching<Element extends z.ZodType>(element: Element) {
  return z.array(z.unknown()).transform((values) =>
    values.flatMap((value): z.output<Element>[] => {
      const parsed = element.safeParse(value)
      return parsed.success ? [parsed.data] : []
    }),
  )
}

/** Null for whatever doesn't match, a missing value included. */
export function orNull<Schema extends z.ZodType>(schema: Schema) {
  return schema.nullable().catch(null)
}

/** Missing for whatever doesn't match. */
export function orMissing<Schema extends z.ZodType>(schema: Schema) {
  return schema.optional().catch(undefined)
}

/** Reads null as missing. */
export function nullAsMissing<Schema extends z.ZodType>(schema: Schema) {
  return schema.nullish().transform((value) => value ?? undefined)
}

/** Undefined when the text is no JSON: the parser's own error would quote it into the log. */
export function parsedJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
