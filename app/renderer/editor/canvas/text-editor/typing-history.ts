import type { TextRange } from './text-editing-selection.ts'

/** A text and what was selected in it. */
export type Typed = { value: string; range: TextRange }

export type TypingInput = Pick<InputEvent, 'inputType' | 'data'>

const isSameRange = (a: TextRange, b: TextRange) => a.start === b.start && a.end === b.end

/**
 * The browser forgets what was typed into an element whose children are drawn anew, so this
 * remembers it: a word, or a run of deletions, is one step.
 */
export function createTypingHistory() {
  let past: Typed[] = []
  let future: Typed[] = []
  let last: (Typed & { inputType: string }) | undefined

  function goesOn(before: Typed, { inputType, data }: TypingInput): boolean {
    if (last?.inputType !== inputType || !isSameRange(last.range, before.range)) return false
    return inputType.startsWith('deleteContent') || (inputType === 'insertText' && data !== ' ')
  }

  /** Somebody else changed the text: what was typed before has no place in it. */
  function forgetUnless(value: string): void {
    if (last === undefined || last.value === value) return
    past = []
    future = []
    last = undefined
  }

  function travel(from: Typed[], to: Typed[], now: Typed): Typed | undefined {
    forgetUnless(now.value)
    const target = from.pop()
    if (!target) return undefined
    to.push(now)
    last = { ...target, inputType: '' }
    return target
  }

  return {
    note(before: Typed, after: Typed, input: TypingInput): void {
      forgetUnless(before.value)
      if (!goesOn(before, input)) past.push(before)
      future = []
      last = { ...after, inputType: input.inputType }
    },
    undo: (now: Typed) => travel(past, future, now),
    redo: (now: Typed) => travel(future, past, now),
  }
}
