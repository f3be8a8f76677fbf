/*
 * Draws the captions panel for one project: a switch for showing captions, a switch for previews
 * in the thumbnails, and a grid of styles. The gate supplies the project and its document, and one
 * hook turns them into a single captions object. That object decides between the panel and a line
 * that explains the silence. The panel derives a still frame from the same object and hands both
 * to the grid, so edits and previews work on one state.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { Switch } from '../../design-system/index.ts'
import type { Project } from '../../foundation/api/index.ts'
import { framingFromDocument } from '../framing/edits/index.ts'
import { useSourceStill } from '../hook/looks/index.ts'
import { ProjectGate } from '../project-gate.tsx'
import { createStoredFlag, useStoredFlag } from '../stored-flag.ts'
import { playableSourceUrl, useClipsStudio } from '../studio/index.ts'
import { CaptionStyleGrid, type CaptionStill } from './caption-style-grid.tsx'
import { type ClipCaptions, useClipCaptions } from './use-clip-captions.ts'

/**
 * One flag object serves the hook that reads it and the switch that sets it, so the choice belongs
 * to no single clip.
 */
const thumbnailPreviews = createStoredFlag('collection-thumbnail-previews')

export function CaptionsToolScreen({ projectId }: { projectId: string }) {
  return (
    <ProjectGate projectId={projectId}>
      {(project, document) => <CaptionsToolBody project={project} document={document} />}
    </ProjectGate>
  )
}

function CaptionsToolBody({ project, document }: { project: Project; document: EditorDocument }) {
  const { t } = useTranslation('collection_v2')
  const captions = useClipCaptions(project, document)
  // Words somewhere in the document are not enough. A clip cut to 1.5–3 s, after its only
  // sentence, has captions but no rows of its own and gets the "silent_clip" text; a document
  // without words gets "silent_video".
  if (captions.hasSpeechInClip) return <ClipCaptionsToolPanel captions={captions} />
  return (
    <p className="px-4 py-2 text-body-2 text-on-surface-muted">
      {t(captions.hasCaptions ? 'captions.silent_clip' : 'captions.silent_video')}
    </p>
  )
}

function ClipCaptionsToolPanel({ captions }: { captions: ClipCaptions }) {
  const { t } = useTranslation('collection_v2')
  const still = useCaptionStill(captions)
  const isLive = useStoredFlag(thumbnailPreviews)
  return (
    <div className="scrollbar-thin scroll-column flex h-full min-h-0 flex-1 flex-col gap-4 pb-4">
      <div>
        <SwitchRow
          label={t('captions.show')}
          isOn={captions.isShown}
          onChange={captions.setIsShown}
        />
        {/* It keeps its room until then, or the tiles would move from under the pointer. */}
        <div className={still ? undefined : 'invisible'}>
          <SwitchRow
            label={t('clips_studio.thumbnail_previews')}
            isOn={isLive}
            onChange={thumbnailPreviews.set}
          />
        </div>
      </div>
      <CaptionStyleGrid captions={captions} still={still} isLive={isLive} />
      <p className="text-caption text-on-surface-muted">{t('captions.drag_hint')}</p>
    </div>
  )
}

function SwitchRow({
  label,
  isOn,
  onChange,
}: {
  label: string
  isOn: boolean
  onChange: (isOn: boolean) => void
}) {
  return (
    <label className="flex min-h-9 cursor-pointer items-center justify-between gap-3 text-body-2 font-medium">
      {label}
      <Switch checked={isOn} onCheckedChange={onChange} />
    </label>
  )
}

/** Framed and placed as in the document, so that a tile shows what the player will. */
function useCaptionStill({ shown, words, stillTime: time }: ClipCaptions): CaptionStill | null {
  // Without a studio or a source the URL is null, but the still hook is called all the same,
  // because hooks must run in the same order on every render.
  const source = useClipsStudio()?.source
  const frame = useSourceStill(source ? playableSourceUrl(source) : null, time)
  return useMemo(() => {
    const placement = shown.project.captions?.placement
    // Null while the frame is not there yet, or when the project places no captions. The panel
    // then hides the preview switch, and the grid gets no still.
    if (!frame || !placement) return null
    const captionTransform = { x: placement.x, y: placement.y, scale: 1 }
    return {
      frame,
      time,
      words,
      captionTransform,
      framing: framingFromDocument(shown, time) ?? null,
    }
  }, [frame, shown, time, words])
}
