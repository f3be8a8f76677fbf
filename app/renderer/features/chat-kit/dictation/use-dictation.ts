import { useEffect, useState } from 'react'

import { useSpeechRecognizer } from '../../speech/index.ts'
import { createDictation, type DictationState } from './dictation.ts'

export function useDictation(listener: { language: string; onFinal: (text: string) => void }) {
  const Recognition = useSpeechRecognizer()
  const [state, setState] = useState<DictationState>({
    isListening: false,
    interim: '',
    error: null,
  })
  const [{ start, stop, configure }] = useState(() => createDictation(Recognition, setState))
  useEffect(() => configure(listener))
  useEffect(() => stop, [stop])
  return { ...state, isSupported: Recognition !== undefined, start, stop }
}
