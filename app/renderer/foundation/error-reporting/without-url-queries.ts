const URL_WITH_QUERY = /((?:https?|kvmedia|app):\/\/[^\s?#"']*)[?#][^\s"']*/g

/** Addresses of media and documents are signed in their query, which nobody outside may read. */
export function withoutUrlQueries<Value>(value: Value): Value {
  if (typeof value === 'string') return value.replaceAll(URL_WITH_QUERY, '$1') as Value
  if (Array.isArray(value)) return value.map(withoutUrlQueries) as Value
  if (typeof value !== 'object' || value === null || !isPlain(value)) return value
  const entries = Object.entries(value).map(([key, entry]) => [key, withoutUrlQueries(entry)])
  return Object.fromEntries(entries) as Value
}

function isPlain(value: object): boolean {
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}
