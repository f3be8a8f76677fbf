import { catch as orElse, z } from 'zod/mini'

/** A list whose elements are dropped one by one when they don't match. */
export function listOfMatching<Element extends z.ZodMiniType>(element: Element) {
  return z.pipe(
    z.array(z.unknown()),
    z.transform((values) =>
      values.flatMap((value): z.output<Element>[] => {
        const parsed = element.safeParse(value)
        return parsed.success ? [parsed.data] : []
      }),
    ),
  )
}

/** Null for whatever doesn't match, a missing value included. */
export function orNull<Schema extends z.ZodMiniType>(schema: Schema) {
  return orElse(z.nullable(schema), null)
}

/** Missing for whatever doesn't match. */
export function orMissing<Schema extends z.ZodMiniType>(schema: Schema) {
  return orElse(z.optional(schema), undefined)
}

/** Reads null as missing. */
export function nullAsMissing<Schema extends z.ZodMiniType>(schema: Schema) {
  return z.pipe(
    z.nullish(schema),
    z.transform((value) => value ?? undefined),
  )
}

/** Undefined when the text is no JSON: the parser's own error would quote it into the log. */
export function parsedJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
