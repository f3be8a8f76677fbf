import type { TextRange } from './text-editing-selection.ts'

/** `hanging` is white space at the end of a line, which the renderer gives no width. */
type CharacterClass = 'text' | 'space' | 'hanging'

export type EditorSpan = { run: number; text: string; kind: CharacterClass }

function classesOf(value: string): CharacterClass[] {
  const classes: CharacterClass[] = []
  let isAtLineEnd = true
  for (let index = value.length - 1; index >= 0; index--) {
    const character = value[index]!
    const isBlank = character !== '\n' && /\s/.test(character)
    if (!isBlank) isAtLineEnd = character === '\n'
    classes.push(isBlank ? (isAtLineEnd ? 'hanging' : 'space') : 'text')
  }
  return classes.toReversed()
}

/** Cuts the runs of a text where the class of its characters changes. */
export function editorSpans(value: string, runs: readonly TextRange[]): EditorSpan[] {
  const classes = classesOf(value)
  return runs.flatMap(({ start, end }, run) => {
    const spans: EditorSpan[] = []
    for (let index = start; index < end; index++) {
      const kind = classes[index]!
      const last = spans.at(-1)
      if (last?.kind === kind) last.text += value[index]
      else spans.push({ run, kind, text: value[index]! })
    }
    return spans
  })
}
