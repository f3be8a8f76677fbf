import { useMemo, useState } from 'react'
import { useSearchParams } from 'react-router'

import { useDesktopApp, usePlatformMediaStorage } from '../../../foundation/desktop-app/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import { type EditorServices, EditorServicesProvider } from '../../host/index.ts'
import { NativeEditor, type NativeEditorProps } from '../../shell/index.ts'
import { EditorScreen } from '../screens/index.ts'

export type PageServices = Pick<
  EditorServices,
  'ServerExportMenu' | 'projectContext' | 'documentProject'
>

/** Where media lie and where exports go, for the platform that the page runs on. */
export function usePlatformServices(): Pick<EditorServices, 'mediaStorage' | 'localExport'> {
  const app = useDesktopApp()
  const mediaStorage = usePlatformMediaStorage()
  return useMemo(
    () => ({ mediaStorage, localExport: app.isDesktopApp ? app.exportFiles : undefined }),
    [app, mediaStorage],
  )
}

type NativeEditorScreenProps = PageServices &
  Omit<NativeEditorProps, 'initialPanel' | 'initialItemIds' | 'onLoadingChange' | 'reportUser'>

/** The editor among its services, veiled until its engine has opened. */
export function NativeEditorScreen({
  ServerExportMenu,
  projectContext,
  documentProject,
  ...editor
}: NativeEditorScreenProps) {
  const platform = usePlatformServices()
  const { user, updateUser } = useUser()
  const [query] = useSearchParams()
  const [isLoading, setLoading] = useState(true)
  const services = useMemo(
    () => ({ ...platform, user, updateUser, ServerExportMenu, projectContext, documentProject }),
    [platform, user, updateUser, ServerExportMenu, projectContext, documentProject],
  )
  return (
    <EditorServicesProvider services={services}>
      <EditorScreen overlayVisible={isLoading}>
        <NativeEditor
          {...editor}
          initialPanel={query.get('initialTool') ?? undefined}
          initialItemIds={query.getAll('initialItem')}
          reportUser={user ? { id: user.id, email: user.email } : undefined}
          onLoadingChange={setLoading}
        />
      </EditorScreen>
    </EditorServicesProvider>
  )
}
