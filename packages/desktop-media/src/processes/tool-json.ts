import type { z } from 'zod'

import { UnexpectedToolOutputError } from './process-errors.ts'

export const parseToolJson = <Schema extends z.ZodType>(
  tool: string,
  text: string,
  schema: Schema,
): z.output<Schema> => {
  try {
    return schema.parse(JSON.parse(text))
  } catch (error) {
    throw new UnexpectedToolOutputError(tool, error)
  }
}
