/*
 * Puts the whole editor page together around one `host` and one `store`, both from
 * `useOpenEditor`. The hooks in `NativeEditor` derive view, zoom and missing media from them and
 * hand the results to the bar, sidebar, timeline and preview. Saving, restoring, pausing and panel
 * changes go through the host's `run`. The canvas ref is shared by the opening hook, the preview
 * and the voice-over prompter, and the hover ref by the timeline and the shortcuts.
 */
import { type EditorDocumentStore, ticksToSeconds } from '@kavrix/editor-document'
import { useEffect, useMemo, useRef, useState } from 'react'
import { useNavigate } from 'react-router'

import { LightCopyNotice, useLightCopyOriginalName } from '../../features/light-copies/index.ts'
import { useDocumentTitle } from '../../shell/page/index.ts'
import { useOutsideDeselect } from '../canvas/index.ts'
import { useFramingPreviewHeight, useLayoutPreferencesSync } from '../framing/index.ts'
import {
  type EditorHost,
  type ExportedProject,
  useEditorServices,
  useLacksDesktopRoom,
  useMediaStorage,
} from '../host/index.ts'
import { contentEndSeconds, useTimelineZoom } from '../timeline/index.ts'
import {
  useOwnVoiceOverSession,
  VoiceOverPrompter,
  VoiceOverSessionContext,
} from '../voice-over/index.ts'
import { ArrivalGuard } from './arrival-guard.tsx'
import { EditorPageLayout, useTimelinePanel } from './editor-page-layout.tsx'
import { EditorSidebarRail } from './editor-sidebar-rail.tsx'
import { EditorTimeline } from './editor-timeline.tsx'
import { EditorExportMenus } from './export/index.ts'
import { EditorNavbar } from './navbar/index.ts'
import {
  ContentIssues,
  PreviewArea,
  useCanvasView,
  useMissingMediaMarks,
} from './preview-area/index.ts'
import { useEditorShortcuts } from './shortcuts/index.ts'
import { useKeptMedia } from './use-kept-media.ts'
import { type OpenEditorOptions, useOpenEditor } from './use-open-editor.ts'
import { useSidePanel } from './use-side-panel.ts'

export type NativeEditorProps = OpenEditorOptions & {
  name: string
  renameProject: (name: string) => void
  onRestore?: () => Promise<void>
  posterUrl?: string
  exportedProject?: ExportedProject
  /** Of the originals behind the project's media. */
  clipSourceHashes: readonly string[]
  isClipSourceUnknown: boolean
  initialPanel?: string
}

export function NativeEditor(props: NativeEditorProps) {
  // State and not a ref: the element exists only after the first render, and the hooks that take
  // it must run again once it does.
  const [area, setArea] = useState<HTMLElement | null>(null)
  const canvasRef = useRef<HTMLCanvasElement>(null)
  // As a ref it can change with the pointer without rendering the page again.
  const hover = useRef<number>(null)
  const panels = useSidePanel(props.initialPanel)
  const { hosted, store, actionError } = useOpenEditor(props, canvasRef, panels)
  const { host } = hosted
  const { project, editor, run } = host
  const voiceOver = useOwnVoiceOverSession(host)

  const duration = ticksToSeconds(store.duration())
  // Worked out again only when `project` is another object, not at each render of the page.
  const contentEnd = useMemo(() => contentEndSeconds(project), [project])
  // An edit without content ends at 0, which is no length to fit a zoom to, so the full duration
  // stands in. Content to 8 s in a 12 s edit gives 8; no content gives 12.
  const zooming = useTimelineZoom(contentEnd > 0 ? contentEnd : duration)
  const timelinePanel = useTimelinePanel()
  const view = useCanvasView(area)
  // Above zero it also tells the timeline, as `isFraming`, that the canvas is showing the framing
  // preview.
  const framingHeight = useFramingPreviewHeight(host, view.size, panels.openId === 'layout')
  const missing = useMissingMediaMarks(host)
  const storage = useMediaStorage()
  const lightCopyName = useLightCopyOriginalName(
    storage,
    host.document.media,
    props.clipSourceHashes,
  )
  // An explicit save promotes the draft as 'SAVE'; what runs after saving in `ProjectBar` promotes
  // it as 'CHECKPOINT'.
  const save = () => run(() => props.draft.promote('SAVE'))

  const isCovered = useLacksDesktopRoom()
  // Playback would otherwise go on while the window lacks room for the editor. With `editor` among
  // the dependencies, an engine that opens while the page is covered is paused too. The shortcuts
  // are switched off by the same flag.
  useEffect(() => {
    if (isCovered && editor) run(() => editor.pause())
  }, [isCovered, editor, run])
  useLayoutPreferencesSync()
  useOutsideDeselect(host, area)
  useEditorShortcuts({ host, store, hover, save, isEnabled: !isCovered, ...zooming })

  return (
    <VoiceOverSessionContext value={voiceOver}>
      <EditorPageLayout
        navbar={
          <ProjectBar
            {...props}
            host={host}
            store={store}
            lightCopyName={lightCopyName}
            onSave={save}
          />
        }
        sidebar={<Sidebar host={host} panels={panels} />}
        timelinePanel={timelinePanel}
        timeline={
          <EditorTimeline
            host={host}
            duration={duration}
            panel={timelinePanel}
            zooming={zooming}
            hover={hover}
            missing={missing}
            processing={hosted.processing}
            canvas={{ zoom: view.zoom, onZoom: view.setZoom, isFraming: framingHeight > 0 }}
          />
        }
      >
        <PreviewArea
          {...hosted}
          ref={setArea}
          canvasRef={canvasRef}
          store={store}
          view={view}
          framingHeight={framingHeight}
          actionError={actionError}
          notices={
            <>
              <LightCopyNotice
                storage={storage}
                missingOriginalName={lightCopyName}
                isSourceUnknown={props.isClipSourceUnknown}
              />
              <ContentIssues failures={host.mediaFailures.length} missing={missing} />
            </>
          }
        />
      </EditorPageLayout>
      <VoiceOverPrompter canvas={canvasRef} />
      <ArrivalGuard host={host} voiceOver={voiceOver} />
    </VoiceOverSessionContext>
  )
}

type ProjectBarProps = NativeEditorProps & {
  host: EditorHost
  store: EditorDocumentStore
  lightCopyName: string | undefined
  onSave: () => void
}

function ProjectBar(props: ProjectBarProps) {
  const { host, draft } = props
  const navigate = useNavigate()
  const { projectContext } = useEditorServices()
  // Holds what is typed, blank text included, while the project is renamed only to text with
  // something in it. It starts from the prop and does not follow later changes to it.
  const [name, setName] = useState(props.name)
  useDocumentTitle(name)
  const keepMedia = useKeptMedia(host, props.store)

  // The action starts only after the checkpoint has succeeded. If that rejects, the action is
  // skipped and the error goes to `host.run`.
  const runAfterSaving = (action: () => unknown) =>
    host.run(async () => {
      await draft.promote('CHECKPOINT')
      await action()
    })
  // `keepMedia` comes first, while `host` and `store` still hold the edit about to be replaced.
  // `onRestore` is certain to exist here, because the navbar gets this function only when it does.
  const restore = async () => {
    keepMedia()
    await props.onRestore!()
  }
  // The guard against leaving makes the checkpoint, and asks when that fails.
  const projectHeader = projectContext && {
    projectName: projectContext.projectName,
    // `replace` takes the editor's place in the history, so going back from the render page does
    // not land here again.
    onRender: () =>
      void navigate(projectContext.renderHref, { replace: true, viewTransition: true }),
  }
  return (
    <EditorNavbar
      store={props.store}
      draft={draft}
      name={name}
      onNameChange={(typed) => {
        setName(typed)
        // Deleting "Trip" letter by letter renames the project down to "T" and then stops. When
        // editing ends on the blank field, the navbar sends "Trip" through here again.
        if (typed.trim()) props.renameProject(typed)
      }}
      onSave={props.onSave}
      run={host.run}
      onRestore={props.onRestore && restore}
      interactionLocked={!host.editor}
      projectHeader={projectHeader}
      exportMenu={<EditorExportMenus {...props} name={name} runAfterSaving={runAfterSaving} />}
    />
  )
}

/**
 * A press on the open item closes its panel, and on another item asks the host to open that one.
 * Both run inside `host.run`.
 */
function Sidebar({ host, panels }: { host: EditorHost; panels: ReturnType<typeof useSidePanel> }) {
  const { openId, OpenPanel, closePanel } = panels
  // The ratio is compared with a tolerance, since whole pixels seldom hit 9:16 exactly. 608 by
  // 1080 is 0.56296 against 0.5625 and passes; 4:5 is 0.8 and does not.
  const { width, height } = host.project.display
  return (
    <EditorSidebarRail
      activeItemKey={openId}
      is9x16Display={Math.abs(width / height - 9 / 16) < 0.001}
      canOpen={host.canOpenPanel}
      onItemClick={(id) => host.run(() => (id === openId ? closePanel() : host.openPanel(id)))}
    >
      {OpenPanel && <OpenPanel host={host} onClose={closePanel} />}
    </EditorSidebarRail>
  )
}
