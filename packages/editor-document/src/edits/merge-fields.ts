/** The fields of an edit: each replaces the record's field, and one without a value removes it. */
export type FieldsOf<Value> = { [Field in keyof Value]?: Value[Field] | undefined }

export function mergeFields<Value extends object>(record: Value, fields: FieldsOf<Value>): Value {
  const merged = { ...record, ...fields }
  const present = Object.entries(merged).filter(([, value]) => value !== undefined)
  return Object.fromEntries(present) as Value
}
