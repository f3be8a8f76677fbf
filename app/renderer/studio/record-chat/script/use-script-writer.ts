import { useMutation } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { useDomain } from '../../../foundation/api/index.ts'
import type { ProposalScript } from '../../capture/script/index.ts'
import { scriptRequestOf, scriptSchema } from './script-request.ts'
import { sanitizeScriptBeat, scriptFromText } from './script-text.ts'

type ScriptWriterOptions = {
  wpm: number
  isRecordingBusy: boolean
  saved: { idea: string; script: ProposalScript | null; versions: ProposalScript[] } | null
}

export type WritingCallbacks = { onWritten: (version: number) => void; onFailed: () => void }

function useWriteScript() {
  const { domain } = useDomain()
  return useMutation({
    async mutationFn(request: ReturnType<typeof scriptRequestOf>): Promise<ProposalScript> {
      const { scriptId, script } = await domain.getScriptWriterContext().writeScript(request)
      return { ...scriptSchema.parse(script), scriptId, locale: request.locale }
    },
  })
}

/** The prompter's copy: the words never change under somebody who is reading them out. */
function useRecorderScript(script: ProposalScript | null, isRecordingBusy: boolean) {
  const [held, setHeld] = useState(script)
  if (!isRecordingBusy && held !== script) setHeld(script)
  return useMemo(() => held && { ...held, beats: held.beats.map(sanitizeScriptBeat) }, [held])
}

export function useScriptWriter({ wpm, isRecordingBusy, saved }: ScriptWriterOptions) {
  const { i18n } = useTranslation()
  const [idea, setIdea] = useState(saved?.idea ?? '')
  const [script, setScript] = useState(saved?.script ?? null)
  const [versions, setVersions] = useState(saved?.versions ?? [])
  const writing = useWriteScript()

  function add(written: ProposalScript, { onWritten }: WritingCallbacks): void {
    setVersions([...versions, written])
    setScript(written)
    onWritten(versions.length + 1)
  }

  function request(text: string, callbacks: WritingCallbacks): void {
    writing.mutate(scriptRequestOf(text, i18n.language, wpm), {
      onError: callbacks.onFailed,
      onSuccess: (written) => add(written, callbacks),
    })
  }

  return {
    idea,
    script,
    versions,
    recorderScript: useRecorderScript(script, isRecordingBusy),
    isWriting: writing.isPending,
    takeUp(earlier: { idea: string; script: ProposalScript }, callbacks: WritingCallbacks): void {
      setIdea(earlier.idea)
      add(earlier.script, callbacks)
    },
    write(topic: string, callbacks: WritingCallbacks): void {
      setIdea(topic)
      request(topic, callbacks)
    },
    rewrite: (change: string, prefix: string, callbacks: WritingCallbacks) =>
      request(`${idea}\n\n${prefix} ${change}`, callbacks),
    editBeat: (id: string, text: string) =>
      setScript(
        (current) =>
          current && {
            ...current,
            beats: current.beats.map((beat) => (beat.id === id ? { ...beat, text } : beat)),
          },
      ),
    replaceText: (text: string) => setScript(scriptFromText(text, script)),
  }
}
