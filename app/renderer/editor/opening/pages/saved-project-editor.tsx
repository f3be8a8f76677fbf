import { readMediaSize } from '@kavrix/engine/session'
import { type LoadedProject, loadSavedProject } from '@kavrix/project-import'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { useDomain } from '../../../foundation/api/index.ts'
import { fetchMediaJson } from '../../media-files.ts'
import {
  createEditorMediaResolver,
  type MediaResolver,
  preferLocalFiles,
  probeMediaDuration,
  savedStoragePaths,
} from '../../media-resolution/index.ts'
import {
  isBlockingImportIssue,
  type LocalOriginals,
  logImportIssues,
  useLocalOriginals,
} from '../../saved-project/index.ts'
import type { NativeEditorProps } from '../../shell/index.ts'
import type { OpenedProject } from '../project-opener.tsx'
import { EditorScreen, FailurePage } from '../screens/index.ts'
import {
  NativeEditorScreen,
  type PageServices,
  usePlatformServices,
} from './native-editor-screen.tsx'
import { projectFactsOf } from './project-facts.ts'
import { useDebouncedRename } from './use-debounced-rename.ts'

type SavedProjectEditorProps = Pick<NativeEditorProps, 'onRestore' | 'onReady'> & {
  opened: OpenedProject<unknown>
  services: PageServices
}

/** The editor on what was saved, be it by this editor or by the older one. */
export function SavedProjectEditor(props: SavedProjectEditorProps) {
  const [paths] = useState(() => savedStoragePaths(props.opened.document))
  const originals = useLocalOriginals(paths)
  return originals ? <NativeEditorLoader {...props} originals={originals} /> : <EditorScreen />
}

function NativeEditorLoader({
  opened,
  services,
  originals,
  ...options
}: SavedProjectEditorProps & { originals: LocalOriginals }) {
  const { t } = useTranslation('native-editor')
  const { domain } = useDomain()
  const { mediaStorage } = usePlatformServices()
  const resolver = useMemo(
    () => preferLocalFiles(originals.byPath, createEditorMediaResolver(domain, mediaStorage)),
    [originals.byPath, domain, mediaStorage],
  )
  const loaded = useLoadedProject(opened.document, resolver)
  const blockingCodes = useMemo(
    () => [...new Set(loaded?.issues.filter(isBlockingImportIssue).map(({ code }) => code))],
    [loaded],
  )
  const renameProject = useDebouncedRename(opened.project.projectId)

  if (!loaded) return <EditorScreen />
  if (!loaded.document) {
    const lines = loaded.issues.map(({ code, message }) => `${code}: ${message}`)
    return <FailurePage title={t('open_failed')} details={lines.join('\n')} />
  }
  return (
    <NativeEditorScreen
      {...services}
      {...options}
      {...projectFactsOf(opened.project)}
      document={loaded.document}
      draft={opened.draft}
      renameProject={renameProject}
      blockingCodes={blockingCodes}
      clipSourceHashes={originals.contentHashes}
      isClipSourceUnknown={originals.isUnknown}
      resolveMediaReferences={resolver}
    />
  )
}

/** Reads the saved data once: a second reading would put the project back as it was opened. */
function useLoadedProject(saved: unknown, resolver: MediaResolver): LoadedProject | undefined {
  const [loaded, setLoaded] = useState<LoadedProject>()
  const load = useEffectEvent(() =>
    loadSavedProject(saved, {
      json: fetchMediaJson,
      mediaInfo: readMediaSize,
      mediaDuration: probeMediaDuration(resolver),
    }),
  )
  useEffect(() => {
    let isWanted = true
    void load().then((result) => {
      if (!isWanted) return
      logImportIssues(result.issues)
      setLoaded(result)
    })
    return () => {
      isWanted = false
    }
  }, [])
  return loaded
}
