import type { KeptRange } from '../../hook/index.ts'
import type { SourceRange } from '../../kept-time.ts'
import type { SpokenWord } from '../../words/index.ts'

/** What a clip, or a whole edited video, gives the sentence editor. */
export type SentenceModel = {
  scope: 'clip' | 'video'
  words: readonly SpokenWord[]
  scenes: readonly KeptRange[]
  /** What was taken out of the clip before. */
  cut: readonly KeptRange[]
  timecodeOf: (sourceSecs: number) => string
  keep: (block: SourceRange) => void
  drop: (block: SourceRange) => void
  fixableTextOf: (range: SourceRange) => string | null
  fix: (range: SourceRange, text: string) => void
  openTimeline: (() => void) | null
}
