import type { Recogniser, RecogniserConstructor } from '../../speech/index.ts'

const DICTATION_SILENCE_MS = 15_000

export type DictationError = 'denied' | 'unavailable'
export type DictationState = { isListening: boolean; interim: string; error: DictationError | null }

const ENDING_ERRORS = new Map<string, DictationError>([
  ['not-allowed', 'denied'],
  ['service-not-allowed', 'denied'],
  ['audio-capture', 'unavailable'],
  ['network', 'unavailable'],
  ['language-not-supported', 'unavailable'],
])

function formatDictatedSentence(heard: string): string {
  const [first, ...rest] = heard.trim()
  if (!first) return ''
  const sentence = first.toLocaleUpperCase() + rest.join('')
  return /[.!?…]$/.test(sentence) ? sentence : `${sentence}.`
}

/** Listens until it is stopped or hears nothing for a while; a recogniser that ends by itself is replaced. */
export function createDictation(
  Recognition: RecogniserConstructor | undefined,
  onChange: (state: DictationState) => void,
) {
  let state: DictationState = { isListening: false, interim: '', error: null }
  let listener = { language: '', onFinal: (_text: string) => {} }
  let recogniser: Recogniser | null = null
  let silence: ReturnType<typeof setTimeout> | undefined

  function change(fields: Partial<DictationState>): void {
    state = { ...state, ...fields }
    onChange(state)
  }

  function stop(): void {
    clearTimeout(silence)
    change({ isListening: false, interim: '' })
    recogniser?.stop()
  }

  function armSilence(): void {
    clearTimeout(silence)
    silence = setTimeout(stop, DICTATION_SILENCE_MS)
  }

  function listen(): void {
    recogniser = Object.assign(new Recognition!(), {
      continuous: true,
      interimResults: true,
      lang: listener.language,
    })
    recogniser.onresult = ({ resultIndex, results }) => {
      let interim = ''
      for (const result of Array.from(results).slice(resultIndex)) {
        if (result.isFinal) listener.onFinal(formatDictatedSentence(result[0].transcript))
        else interim += result[0].transcript
      }
      if (!state.isListening) return
      change({ interim: interim.trim() })
      armSilence()
    }
    recogniser.onerror = ({ error }) => {
      if (!ENDING_ERRORS.has(error)) return
      change({ error: ENDING_ERRORS.get(error) })
      stop()
    }
    recogniser.onend = () => {
      recogniser = null
      if (state.isListening) listen()
    }
    recogniser.start()
  }

  return {
    stop,
    start(): void {
      if (recogniser || !Recognition) return
      change({ isListening: true, error: null })
      armSilence()
      listen()
    },
    configure(next: typeof listener): void {
      const isOtherLanguage = next.language !== listener.language
      listener = next
      if (isOtherLanguage) recogniser?.stop()
    },
  }
}
