import { useEffect, useState } from 'react'

import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import { createDictation, type DictationState, speechRecognitionConstructor } from './dictation.ts'

export function useDictation(listener: { language: string; onFinal: (text: string) => void }) {
  const { isDesktopApp } = useDesktopApp()
  const [Recognition] = useState(() => (isDesktopApp ? undefined : speechRecognitionConstructor()))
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
