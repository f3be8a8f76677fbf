import type { z } from 'zod/mini'

import type { HttpAnswer } from './http-client.ts'

/** An answer of the service that its contract does not allow. */
export class AnswerMismatchError extends Error {
  override readonly name = 'AnswerMismatchError'

  constructor(endpoint: string, cause: z.core.$ZodError) {
    const places = new Set(
      cause.issues.map((issue) => issue.path.join('.') || '(the whole answer)'),
    )
    super(`${endpoint} answered against its contract at ${[...places].join(', ')}`, { cause })
  }
}

/** Reads an answer through its schema: `http.get(path).then(checkedBy(schema))`. */
export function checkedBy<Schema extends z.ZodMiniType>(
  schema: Schema,
): (answer: HttpAnswer) => z.output<Schema> {
  return ({ data, endpoint }) => {
    const parsed = schema.safeParse(data)
    if (!parsed.success) throw new AnswerMismatchError(endpoint, parsed.error)
    return parsed.data
  }
}

/** Hands an answer on as the service gave it. */
export function dataOf<Data>({ data }: HttpAnswer<Data>): Data {
  return data
}
