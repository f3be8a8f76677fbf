/*
 * Hands the editor what its surroundings provide, such as storage, user, exports and the library,
 * through one React context. The provider has to be mounted above every component that calls the
 * hooks here. Optional entries tell the editor where it runs: the presence of `documentProject`
 * alone decides on project mode.
 */
import type { Display, MediaReference } from '@kavrix/editor-document'
import { type ComponentType, createContext, type ReactNode, use, useMemo } from 'react'

import type { ProjectAnalytics } from '../../foundation/analytics/index.ts'
import type { User } from '../../foundation/api/index.ts'
import type { LocalExportFiles, MediaStorage } from '../../foundation/desktop-app/index.ts'

export type ExportedProject = ProjectAnalytics | null

export type ServerExportMenuProps = {
  project: { id: string; posterUrl?: string; exportedProject?: ExportedProject }
  projectName: string
  durationSeconds: number
  display: Display
  ready: boolean
  dirty: boolean
  /** The revision that holds what the editor shows, when one does. */
  savedRevision: number | undefined
  busy: boolean
  runAfterSaving: (action: () => unknown) => void
}

export type LibraryMedia = {
  mediaId: string
  name: string
  isReady: boolean
  durationSeconds: number | null
  reference: MediaReference
}

export type LibraryUpload = {
  id: string
  name: string
  /** From 0 to 1. */
  progress: number
  status: 'uploading' | 'processing' | 'failed'
}

/** The videos of the conversation that a project belongs to, and those on their way there. */
export type ProjectLibrary = {
  media: readonly LibraryMedia[]
  uploads: readonly LibraryUpload[]
  accept: Record<string, string[]>
  upload: (files: File[]) => void
  retry: (id: string) => void
  cancel: (id: string) => void
}

export type EditorServices = {
  mediaStorage: MediaStorage
  localExport?: LocalExportFiles
  user: User | null
  /**
   * After a saved layout, `useLayoutPreferencesSync` passes the whole user back through this, with
   * only `layoutConfig` replaced inside the preferences.
   */
  updateUser: (fields: Partial<User>) => void
  ServerExportMenu?: ComponentType<ServerExportMenuProps>
  /** The collection or conversation that the project was opened from. */
  projectContext?: { projectName: string; renderHref: string }
  documentProject?: { library: ProjectLibrary }
}

/**
 * The null default lets `useEditorServices` tell a missing provider from real services and throw
 * at once.
 */
const EditorServicesContext = createContext<EditorServices | null>(null)

export function EditorServicesProvider(props: { services: EditorServices; children: ReactNode }) {
  return <EditorServicesContext value={props.services}>{props.children}</EditorServicesContext>
}

export function useEditorServices(): EditorServices {
  const services = use(EditorServicesContext)
  if (!services) throw new Error('useEditorServices must be used inside EditorServicesProvider')
  return services
}

/**
 * Rebuilds the storage from its kind and library alone, so consumers get the same object across
 * renders even if the services carry a new `mediaStorage` each time. It changes only when the
 * library does, or on a switch between local and cloud.
 */
export function useMediaStorage(): MediaStorage {
  const { mediaStorage } = useEditorServices()
  const library = mediaStorage.kind === 'local' ? mediaStorage.library : undefined
  return useMemo(() => (library ? { kind: 'local', library } : { kind: 'cloud' }), [library])
}

/**
 * An empty library still counts as project mode, since only the presence of the entry is tested.
 */
export function isProjectMode({ documentProject }: EditorServices): boolean {
  return documentProject !== undefined
}
