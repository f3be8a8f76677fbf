import { type RecogniserConstructor, speechLanguageTag } from '../../../features/speech/index.ts'
import { spokenWords } from '../script/index.ts'

export type HeardWords = {
  /** The newest words of the take, also those that the recogniser may still revise. */
  heard: string[]
  settled: string[]
}

type Listening = {
  Recognition: RecogniserConstructor
  language: string
  onWords: (words: HeardWords) => void
  onFailure: () => void
  now: () => number
}

const KEPT_WORDS = 20
/** A recogniser that cannot run ends at once, and would be restarted without a breath. */
const RETRY_AFTER_FAILURE_MS = 1000
const FATAL_SPEECH_ERRORS = new Set([
  'not-allowed',
  'service-not-allowed',
  'audio-capture',
  'network',
  'language-not-supported',
])

/** Warms up during a countdown; only what is said after `beginCapture` counts. */
export function listenForWords({ Recognition, language, onWords, onFailure, now }: Listening) {
  const recogniser = new Recognition()
  const wordTimesMs: number[] = []
  let captureStart: number | undefined
  let wordsBeforeCapture = 0
  let timedWords = 0
  let restartDelayMs = 0
  let restart: ReturnType<typeof setTimeout> | undefined

  recogniser.continuous = true
  recogniser.interimResults = true
  recogniser.lang = speechLanguageTag(language)
  recogniser.onresult = (event) => {
    const results = Array.from(event.results)
    const wordsOf = (some: typeof results) => some.flatMap((one) => spokenWords(one[0].transcript))
    if (captureStart === undefined) {
      wordsBeforeCapture = wordsOf(results).length
      return
    }
    const heard = wordsOf(results).slice(wordsBeforeCapture)
    const settled = wordsOf(results.filter(({ isFinal }) => isFinal)).slice(wordsBeforeCapture)
    for (; timedWords < heard.length; timedWords++) wordTimesMs.push(now() - captureStart)
    onWords({ heard: heard.slice(-KEPT_WORDS), settled: settled.slice(-KEPT_WORDS) })
  }
  recogniser.onerror = ({ error }) => {
    if (!FATAL_SPEECH_ERRORS.has(error)) return
    restartDelayMs = RETRY_AFTER_FAILURE_MS
    onFailure()
  }
  recogniser.onend = () => {
    restart = setTimeout(() => recogniser.start(), restartDelayMs)
    wordsBeforeCapture = timedWords = restartDelayMs = 0
  }
  recogniser.start()

  return {
    beginCapture(): void {
      captureStart = now()
    },
    /** Returns when each word was first heard, counted from the capture's start. */
    stop(): number[] {
      recogniser.onresult = recogniser.onerror = recogniser.onend = null
      clearTimeout(restart)
      recogniser.stop()
      return wordTimesMs
    },
  }
}
