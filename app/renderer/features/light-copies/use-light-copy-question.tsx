/*
 * Queues yes-or-no questions and shows one dialog at a time. A call to ask waits until the dialog
 * or its signal answers; the question then leaves the queue, which brings up the next. The caller
 * has to render the returned dialog, or no question can be answered by hand.
 */
import { useCallback, useState } from 'react'

import { loadNamespaces } from '../../foundation/locale/index.ts'
import { LightCopyExportDialog } from './light-copy-export-dialog.tsx'

type Question = { name: string; answer: (isAccepted: boolean) => void }

/** For work above the screens that is about to use a copy, since its original is missing. */
export function useLightCopyQuestion() {
  const [questions, setQuestions] = useState<readonly Question[]>([])

  const ask = useCallback(async (name: string, signal: AbortSignal): Promise<boolean> => {
    await loadNamespaces(['native-editor'])
    // The signal may have been aborted during the load, and a listener added afterwards would not
    // hear of it.
    signal.throwIfAborted()
    const { promise, resolve: answer } = Promise.withResolvers<boolean>()
    const question = { name, answer }
    const refuse = () => answer(false)
    signal.addEventListener('abort', refuse)
    setQuestions((others) => [...others, question])
    return promise.finally(() => {
      signal.removeEventListener('abort', refuse)
      // Compared by identity, so two questions about the same name stay apart.
      setQuestions((all) => all.filter((other) => other !== question))
    })
  }, [])

  const [asked] = questions
  const dialog = asked && (
    <LightCopyExportDialog
      open
      name={asked.name}
      onOpenChange={() => asked.answer(false)}
      onConfirm={() => asked.answer(true)}
    />
  )
  return { ask, dialog }
}
