import { z } from '../schema.ts'

export type ParameterTable = Record<string, readonly string[]>

export type ShaderOf<Table extends ParameterTable> = {
  [Type in keyof Table & string]: { type: Type } & Record<Table[Type][number], number>
}[keyof Table & string]

/** One record for every type of the table, with a number for each of its parameters. */
export function shaderSchemasOf(table: ParameterTable) {
  return Object.entries(table).map(([type, parameters]) =>
    z.object({
      type: z.literal(type),
      ...Object.fromEntries(parameters.map((name) => [name, z.number()])),
    }),
  )
}
