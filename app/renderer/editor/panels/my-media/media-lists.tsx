/*
 * Turns media references and running uploads into the entries of the video, image and audio lists.
 * References take their facts from the opened media in the editor, uploads from their own
 * progress, and the references come first. The lists hold no state: clicks, deletions and drags go
 * straight back to the caller with the entry concerned. The caller then finds the medium or the
 * upload by the entry's id.
 */
import { type MediaReference, ticksToSeconds } from '@kavrix/editor-document'
import { isOpenedVideo } from '@kavrix/engine'
import type { DragEvent } from 'react'
import { useTranslation } from 'react-i18next'

import type { EditorHost } from '../../host/index.ts'
import type { IntakeUpload } from '../../intake/index.ts'
import { describeMediaAsset } from '../../media-resolution/index.ts'
import {
  AudioPreviewList,
  ImageGrid,
  type VideoEntry,
  VideoGrid,
  VideoThumbnailFrame,
} from '../../media/grids/index.ts'
import { usePlayableUrls } from '../../media/use-playable-urls.ts'

type Entry = { id: string }

/**
 * Finished media and uploads share one grid, so the callbacks receive ids of both kinds and the
 * caller has to tell them apart.
 */
export type MediaListProps = {
  host: EditorHost
  references: readonly MediaReference[]
  uploads: readonly IntakeUpload[]
  onInsert: (entry: Entry) => void
  onDelete: (entry: Entry) => void
  onDragStart: (entry: Entry, event: DragEvent) => void
}

/**
 * Proportions for entries whose size is unknown. They are spread first, so that real measurements
 * replace them.
 */
const WIDE = { originalWidth: 16, originalHeight: 9 }
const SQUARE = { originalWidth: 1, originalHeight: 1 }

/** A medium of the library alone, or one that failed, is not open and has no facts to show. */
function factsOf({ editor }: EditorHost, { id, name }: MediaReference) {
  const opened = editor?.getMedia().get(id)
  const asset = opened && describeMediaAsset(opened)
  // The size keys are left out when unknown, not set to undefined, since an undefined width would
  // overwrite the fallback it is spread over. An unopened video thus keeps 16 by 9, and one of 160
  // by 90 brings its own numbers. Media without a length, such as images, get a duration of 0.
  return {
    id,
    name: name ?? id,
    duration: asset && 'durationTicks' in asset ? ticksToSeconds(asset.durationTicks) : 0,
    ...(asset && 'width' in asset && { originalWidth: asset.width, originalHeight: asset.height }),
  }
}

/**
 * The length of a file still on its way is not known here, so it counts as 0.
 */
const arriving = ({ id, name, progress }: IntakeUpload) => ({
  id,
  name,
  duration: 0,
  uploadProgress: progress,
})

export function VideoList({ host, references, uploads, ...actions }: MediaListProps) {
  const { t } = useTranslation('editor')
  const { editor, project } = host
  // Spread after the upload's own values so that the undefined progress replaces the 100. At 40
  // percent this is not applied, and the entry keeps its measured progress.
  const processing = {
    uploadProgress: undefined,
    isProcessing: true,
    processingLabel: t('media_sidebar.processing'),
  }
  const videos: VideoEntry[] = [
    ...references.map((reference) => ({ ...WIDE, ...factsOf(host, reference) })),
    ...uploads.map((upload) => ({
      ...WIDE,
      ...arriving(upload),
      // What is left after 100 % has no measure.
      ...(upload.status === 'processing' && upload.progress === 100 && processing),
    })),
  ]
  return (
    <VideoGrid
      videos={videos}
      renderThumbnail={({ id }, size) => {
        // Looks the medium up again by id, because the grid passes only its own entry. Without an
        // editor, or when the medium is not open or not a video, no frame is drawn.
        const opened = editor?.getMedia().get(id)
        if (!editor || !opened || !isOpenedVideo(opened)) return null
        return (
          <VideoThumbnailFrame
            editor={editor}
            asset={opened}
            fps={project.timeline.fps}
            {...size}
          />
        )
      }}
      allowDeleteWhileUploading
      onVideoClick={actions.onInsert}
      onVideoDelete={actions.onDelete}
      onVideoDragStart={actions.onDragStart}
    />
  )
}

export function ImageList({ host, references, uploads, ...actions }: MediaListProps) {
  // The lookup may have no address for a reference; the image is listed all the same, so it can
  // still be deleted.
  const urlOf = usePlayableUrls(host.editor, references)
  return (
    <ImageGrid
      images={[
        ...references.map((reference) => ({
          ...SQUARE,
          ...factsOf(host, reference),
          thumbnail: urlOf(reference) ?? '',
        })),
        ...uploads.map((upload) => ({ ...SQUARE, ...arriving(upload), thumbnail: '' })),
      ]}
      allowDeleteWhileUploading
      onImageClick={actions.onInsert}
      onImageDelete={actions.onDelete}
      onImageDragStart={actions.onDragStart}
    />
  )
}

export function AudioList({ host, references, uploads, ...actions }: MediaListProps) {
  // Audio entries need no fallback proportions, but they do need an address to play from. Uploads
  // have none to give yet.
  const urlOf = usePlayableUrls(host.editor, references)
  return (
    <div className="-mr-1.5 -ml-2.5">
      <AudioPreviewList
        audios={[
          ...references.map((reference) => ({
            ...factsOf(host, reference),
            url: urlOf(reference) ?? '',
          })),
          ...uploads.map((upload) => ({ ...arriving(upload), url: '' })),
        ]}
        draggable
        allowDeleteWhileUploading
        onAudioClick={actions.onInsert}
        onAudioDelete={actions.onDelete}
        onAudioDragStart={actions.onDragStart}
      />
    </div>
  )
}
