/** A text is its own key, as long as it can't be taken for a list of things that were asked. */
const keyOf = ([first, ...others]: unknown[]): string =>
  typeof first === 'string' && others.length === 0 && !first.startsWith('[')
    ? first
    : JSON.stringify([first, ...others])

/** A conversation is gone through again with every message: the last few answers are kept. */
export function readOnce<Asked extends unknown[], Answer>(
  mostKept: number,
  read: (...asked: Asked) => Answer,
): (...asked: Asked) => Answer {
  const kept = new Map<string, Answer>()
  return (...asked) => {
    const key = keyOf(asked)
    const answer = kept.get(key) ?? read(...asked)
    kept.delete(key)
    kept.set(key, answer)
    if (kept.size > mostKept) kept.delete(kept.keys().next().value!)
    return answer
  }
}
