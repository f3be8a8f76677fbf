/*
 * Exports the open edit to a file on disk and keeps a snackbar in step with the outcome. `start`
 * lets one run through at a time, gets a target from `localExport.create` and hands it to
 * `exportInto`, which wraps the target so that a failing file can be told from a failing render.
 * Trouble with the file goes to `failToSave`, whose offer of another folder calls `start` again.
 * The abort controller in `current` links the snackbar's cancel to the running export.
 */
import { MediumError, onReadRetry } from '@kavrix/engine'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { videoFileNameOf } from '../../../features/downloads/index.ts'
import type { ExportTarget } from '../../../foundation/desktop-app/index.ts'
import { toError } from '../../../foundation/error-reporting/index.ts'
import { useEditorServices } from '../../host/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import { useExportSnackbar } from './use-export-snackbar.ts'

type ExportToFileOptions = {
  editor: NativeEditorSession | undefined
  name: string
  onSaved: () => void
}

export function useExportToFile({ editor, name, onSaved }: ExportToFileOptions) {
  const { t } = useTranslation('native-editor')
  const { localExport } = useEditorServices()
  const [isExporting, setExporting] = useState(false)
  // Held from the save dialog on, so that a second press starts nothing.
  const current = useRef<AbortController>(undefined)
  const snackbar = useExportSnackbar({ title: name, onCancel: () => current.current?.abort() })
  // The snackbar may be pressed many renders after it was shown, so it reaches `start` through
  // this ref and gets the one with the current name and editor.
  const startAgain = useRef<() => Promise<void>>(undefined)

  /** The details are for the report; a person is told what to do. */
  function failToSave(code: string, failure: unknown, reason?: string): void {
    console.error(`[native editor export] could not save the file (${code})`, failure)
    // A given reason is shown as it stands, without the offer of another folder. A second attempt
    // that throws comes back this way too.
    if (reason !== undefined) return snackbar.settle({ outcome: 'failed', reason })
    const onChooseAnotherFolder = () =>
      void startAgain
        .current?.()
        .catch((error: unknown) => failToSave('refused', error, toError(error).message))
    // A file that could be created fails later only with its disk.
    const isDiskAtFault = code === 'write-failed' || code === 'disk-full'
    snackbar.settle({ outcome: 'save-failed', isDiskAtFault, onChooseAnotherFolder })
  }

  /** The engine knows media by their ids, a person by their names. */
  function reasonOf(error: unknown): string {
    // A set, because the failed medium may be among the missing ones too and should be named once.
    // With a and b missing and b failed, the count is 2.
    const ids = new Set(editor!.getMissingMedia().map(({ assetId }) => assetId))
    const failed = failedMediumOf(error)
    if (failed) ids.add(failed)
    const { media } = editor!.store.getSnapshot().document
    // An id that the document does not list gives no name, so the list can be empty even when
    // `ids` is not.
    const names = media.filter(({ id }) => ids.has(id)).map(({ id, name }) => name ?? id)
    if (names.length === 0) return t('export_file.interrupted')
    return t('export_file.missing_media', { count: names.length, names: names.join(', ') })
  }

  async function exportInto(file: ExportTarget, signal: AbortSignal): Promise<void> {
    const { target, hasFailed } = watchedTarget(file)
    // Set once the export has ended, so that a late progress call cannot put a percentage over the
    // outcome.
    let isSettled = false
    setExporting(true)
    snackbar.report(0)
    const stopListening = onReadRetry(snackbar.reportRetry)
    try {
      const { path, warnings } = await editor!.export({
        target,
        signal,
        onProgress({ encodedFrames, totalFrames }) {
          // 150 of 600 frames reports 25.
          if (!isSettled) snackbar.report((encodedFrames / totalFrames) * 100)
        },
      })
      snackbar.settle({ outcome: 'saved', path, warnings, reveal: () => localExport!.reveal(path) })
      onSaved()
    } catch (error) {
      // Tested before `hasFailed`, so an abort counts as cancelled even when a write failed as
      // well.
      if (toError(error).name === 'AbortError') snackbar.settle({ outcome: 'cancelled' })
      else if (hasFailed()) failToSave('write-failed', error)
      else failToSave('export-failed', error, reasonOf(error))
    } finally {
      isSettled = true
      stopListening()
      setExporting(false)
    }
  }

  async function start(): Promise<void> {
    // Nothing is awaited between this check and setting `current`, so two quick presses cannot
    // both get through.
    if (!editor || !localExport || current.current) return
    if (editor.store.duration() === 0) return snackbar.settle({ outcome: 'nothing-to-export' })
    const controller = new AbortController()
    current.current = controller
    try {
      const creation = await localExport.create(videoFileNameOf(name))
      // The `await` keeps `current` held until the export ends; without it `finally` would clear
      // it at once and cancelling would reach nothing. A kind other than these two ends the run
      // without a message.
      if (creation.kind === 'created') await exportInto(creation.target, controller.signal)
      else if (creation.kind === 'failed') failToSave(creation.failure.code, creation.failure)
    } finally {
      current.current = undefined
    }
  }

  // Without a dependency list this runs after every render, which keeps the ref on the latest
  // `start`. After unmounting it is empty, and the snackbar's offer does nothing.
  useEffect(() => {
    startAgain.current = start
    return () => {
      startAgain.current = undefined
    }
  })
  return { isExporting, start }
}

/** The medium that an export could not go on without, also when clearing up after it failed. */
function failedMediumOf(error: unknown): string | undefined {
  if (error instanceof MediumError) return error.assetId
  // Follows the first error of an aggregate, and the cause of other errors, until a medium turns
  // up or the chain ends. An aggregate whose first error was caused by a `MediumError` for m1
  // gives m1.
  if (error instanceof AggregateError) return failedMediumOf(error.errors[0])
  return error instanceof Error ? failedMediumOf(error.cause) : undefined
}

/** Another folder helps only when the file itself failed. */
function watchedTarget(file: ExportTarget) {
  let hasFailed = false
  // Throws the same error again, so the engine still sees the failure and stops as it would
  // without the wrapper.
  const note = (error: unknown): never => {
    hasFailed = true
    throw error
  }
  const target: ExportTarget = {
    ...file,
    write: (bytes, position) => file.write(bytes, position).catch(note),
    close: () => file.close().catch(note),
  }
  // A function, since a plain boolean would be read while it is still false.
  return { target, hasFailed: () => hasFailed }
}
