import { useState } from 'react'
import { useNavigate } from 'react-router'

import { hurryClipSaves } from '../../features/clip-documents/index.ts'
import { type CollectionResult, isEditedResult } from '../../features/collection-results/index.ts'
import { useDownloadFile } from '../../features/downloads/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import type { ExportIntent } from '../../publishing/export-dialog/index.ts'
import { useDeleteCollection } from '../../shell/library/index.ts'
import type { LoadedCollection } from './use-collection-load.ts'

export const MAX_COLLECTION_NAME_LENGTH = 80

type Selection = { selected: CollectionResult | null; select: (id: string) => void }

/** Sharing and downloading a result; renaming and deleting the collection. */
export function usePageActions({ collection, projects }: LoadedCollection, selection: Selection) {
  const navigate = useNavigate()
  const { home: backHref } = useAppPaths()
  const downloadFile = useDownloadFile()
  const actions = useDeleteCollection()
  const [dialog, setDialog] = useState<'share' | 'move' | 'delete' | null>(null)
  const [share, setShare] = useState<{ result: CollectionResult; intent: ExportIntent } | null>(
    null,
  )

  function openShare(intent: ExportIntent = null, result = selection.selected): void {
    if (!result) return
    hurryClipSaves()
    setShare({ result, intent })
    setDialog('share')
  }

  function downloadResult(result: CollectionResult): void {
    const project = projects.find(({ id }) => id === result.projectId)
    const exported = isEditedResult(result) ? project?.exportedVideoUrl : null
    const url = exported ?? (result.range ? null : result.videoUrl)
    if (url) return void downloadFile(url, result.title)
    selection.select(result.id)
    openShare('download', result)
  }

  async function rename(typed: string): Promise<void> {
    const name = typed.trim()
    if (name && name !== collection.name) await actions.handleRenameCollection(collection.id, name)
  }

  async function deleteCollection(): Promise<void> {
    await actions.handleDeleteCollection(collection.id, false)
    setDialog(null)
    await navigate(backHref)
  }

  const isDeleting = actions.deleteCollectionMutation.isPending
  return {
    dialog,
    setDialog,
    share,
    openShare,
    downloadResult,
    rename,
    deleteCollection,
    isDeleting,
    backHref,
  }
}
