/** A conversation is gone through again with every message: the last few answers are kept. */
export function readOnce<Asked extends unknown[], Answer>(
  mostKept: number,
  read: (...asked: Asked) => Answer,
): (...asked: Asked) => Answer {
  const kept = new Map<string, Answer>()
  return (...asked) => {
    const key = JSON.stringify(asked)
    const answer = kept.get(key) ?? read(...asked)
    kept.delete(key)
    kept.set(key, answer)
    if (kept.size > mostKept) kept.delete(kept.keys().next().value!)
    return answer
  }
}
