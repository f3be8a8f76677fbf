export function expectObject(value: unknown, message: string): Record<string, unknown> {
  if (!isStructure(value) || Array.isArray(value)) throw new Error(message)
  return value
}

/**
 * Structural equality of plain values. A key without a value counts as missing, as it does in JSON:
 * what is equal when a document is stored must be equal before.
 */
export function deepEqual(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (!isStructure(one) || !isStructure(other) || Array.isArray(one) !== Array.isArray(other)) {
    return false
  }
  const keys = new Set([...Object.keys(one), ...Object.keys(other)])
  return [...keys].every((key) => deepEqual(one[key], other[key]))
}

function isStructure(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null
}

/**
 * Freezes a value and everything inside it, and drops keys without a value. What is frozen already
 * is not entered: documents share their unchanged parts.
 */
export function deepFreeze<Value>(value: Value): Value {
  if (!isStructure(value) || Object.isFrozen(value)) return value
  if (Array.isArray(value)) {
    value.forEach(deepFreeze)
  } else {
    for (const [key, part] of Object.entries(value)) {
      if (part === undefined) delete value[key]
      else deepFreeze(part)
    }
  }
  return Object.freeze(value)
}
