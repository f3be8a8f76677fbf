import { expect, onTestFinished, test, vi } from 'vitest'

import type { Recogniser } from '../../speech/index.ts'
import { createDictation, type DictationState } from './dictation.ts'

test('dictation writes sentences, outlives its recognisers, and ends on silence or a refusal', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const made: Recogniser[] = []
  class Recognition {
    onend?: () => void
    start = () => made.push(this as unknown as Recogniser)
    stop = () => this.onend?.()
  }
  const sentences: string[] = []
  let state!: DictationState
  const dictation = createDictation(
    Recognition as unknown as new () => Recogniser,
    (next) => (state = next),
  )
  const listenIn = (language: string) =>
    dictation.configure({ language, onFinal: (text) => sentences.push(text) })
  const heard = (transcript: string, isFinal = true) => ({ isFinal, 0: { transcript } })

  listenIn('en-US')
  dictation.start()
  vi.advanceTimersByTime(14_000)
  made[0]!.onresult!({
    resultIndex: 1,
    results: [heard('old'), heard(' three clips'), heard('why?'), heard(' and', false)],
  })
  listenIn('fr-FR')
  vi.advanceTimersByTime(14_000)
  expect(sentences).toEqual(['Three clips.', 'Why?'])
  expect(made.map(({ lang }) => lang)).toEqual(['en-US', 'fr-FR'])
  expect(state).toEqual({ isListening: true, interim: 'and', error: null })
  vi.advanceTimersByTime(1000)
  expect(state.isListening).toBe(false)

  dictation.start()
  made[2]!.onerror!({ error: 'not-allowed' })
  expect(state).toEqual({ isListening: false, interim: '', error: 'denied' })
})
