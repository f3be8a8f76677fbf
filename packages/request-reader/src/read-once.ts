type Kept<Answer> = (key: string, read: () => Answer) => Answer

/** The latest answers, so many at least: once there are as many new ones, the older half goes. */
function keepingOf<Answer>(mostKept: number): Kept<Answer> {
  let [recent, earlier] = [new Map<string, Answer>(), new Map<string, Answer>()]
  return (key, read) => {
    const known = recent.get(key)
    if (known !== undefined || recent.has(key)) return known!
    const answer = earlier.has(key) ? earlier.get(key)! : read()
    if (recent.size >= mostKept) [recent, earlier] = [new Map(), recent]
    recent.set(key, answer)
    return answer
  }
}

/** A conversation is gone through again with every message: the last few answers are kept. */
export function readOnce<Asked extends unknown[], Answer>(
  mostKept: number,
  read: (...asked: Asked) => Answer,
): (...asked: Asked) => Answer {
  const kept = keepingOf<Answer>(mostKept)
  return (...asked) => kept(JSON.stringify(asked), () => read(...asked))
}

/** The same for whatever is asked of a single text, which may be a word that is said thousands of times */
export function ofEachText<Answer>(
  mostKept: number,
  read: (text: string) => Answer,
): (text: string) => Answer {
  const kept = keepingOf<Answer>(mostKept)
  return (text) => kept(text, () => read(text))
}
