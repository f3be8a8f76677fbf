/*
 * Shows the entries of one library tab in the grid that suits them. A common step first joins each
 * entry with what the editor has opened under its id, which supplies the length and the video for
 * a still. Sounds and pictures are listed by name alone, while the videos tab also appends the
 * running and failed uploads. Picks, retries and cancels go back to the caller.
 */
import { ticksToSeconds } from '@kavrix/editor-document'
import { isOpenedVideo } from '@kavrix/engine'
import { useTranslation } from 'react-i18next'

import type { EditorHost, LibraryUpload } from '../../host/index.ts'
import {
  AudioPreviewList,
  ImageGrid,
  type VideoEntry,
  VideoGrid,
  VideoThumbnailFrame,
} from '../grids/index.ts'
import type { LibraryPanelEntry } from './library-entries.ts'

export type LibraryTab = 'videos' | 'audio' | 'images'

type LibraryMediaGridProps = {
  host: EditorHost
  tab: LibraryTab
  items: readonly LibraryPanelEntry[]
  uploads: readonly LibraryUpload[]
  onPick: (entry: LibraryPanelEntry) => void
  onRetry: (id: string) => void
  onCancel: (id: string) => void
}

/**
 * Gives a portrait tile until the real size is known: at a row height of 120 it is 68 wide.
 */
const UNKNOWN_VIDEO_SIZE = { originalWidth: 9, originalHeight: 16 }

function describe({ editor }: EditorHost, item: LibraryPanelEntry) {
  // Undefined without an editor, or when it holds nothing under this id.
  const opened = editor?.getMedia().get(item.id)
  const listed = item.kind === 'library' ? item.media.durationSeconds : undefined
  // The length of the opened media wins over the one the library lists. With neither it is 0,
  // which the video grid takes as unknown and shows no label for.
  return {
    item,
    id: item.id,
    name: item.kind === 'library' ? item.media.name : (item.reference.name ?? item.id),
    duration:
      opened && 'durationTicks' in opened ? ticksToSeconds(opened.durationTicks) : (listed ?? 0),
    video: opened && isOpenedVideo(opened) ? opened : undefined,
  }
}

export function LibraryMediaGrid(props: LibraryMediaGridProps) {
  const { host, tab, items, onPick } = props
  if (tab === 'videos') return <LibraryVideos {...props} />
  const entries = items.map((item) => describe(host, item))
  // An empty url makes the audio tile leave out its play button, and an empty thumbnail makes the
  // picture tile show the name. The equal sides make those tiles square.
  return tab === 'audio' ? (
    <AudioPreviewList
      audios={entries.map((entry) => ({ ...entry, url: '' }))}
      onAudioClick={({ item }) => onPick(item)}
    />
  ) : (
    <ImageGrid
      images={entries.map((entry) => ({
        ...entry,
        thumbnail: '',
        originalWidth: 1,
        originalHeight: 1,
      }))}
      onImageClick={({ item }) => onPick(item)}
    />
  )
}

/**
 * Uploads have neither an item nor a video, so both are optional, and a click has to check for the
 * item first.
 */
type LibraryVideo = VideoEntry & Partial<Pick<ReturnType<typeof describe>, 'item' | 'video'>>

function LibraryVideos({ host, items, uploads, onPick, onRetry, onCancel }: LibraryMediaGridProps) {
  const { t } = useTranslation(['editor', 'native-editor'])
  const { editor, project } = host
  const ready = items.map((item): LibraryVideo => {
    const entry = describe(host, item)
    const track = entry.video?.video
    const size = track
      ? { originalWidth: track.width, originalHeight: track.height }
      : UNKNOWN_VIDEO_SIZE
    // The delete button here cancels an upload, so entries that are already available must not get
    // one.
    return { ...entry, ...size, isDeletable: false }
  })
  // Progress comes as a fraction and the tile wants percent: 0.37456 becomes 37.456. An upload
  // being processed gets no progress, since that would put the percentage in front of the spinner.
  const arriving = uploads.map(({ id, name, progress, status }): LibraryVideo => ({
    id,
    name,
    duration: 0,
    ...UNKNOWN_VIDEO_SIZE,
    ...(status === 'processing'
      ? { isProcessing: true, processingLabel: t('media_sidebar.processing') }
      : { uploadProgress: progress * 100, uploadFailed: status === 'failed' }),
  }))
  return (
    <VideoGrid
      videos={[...ready, ...arriving]}
      renderThumbnail={({ video }, size) =>
        editor &&
        video && (
          <VideoThumbnailFrame editor={editor} asset={video} fps={project.timeline.fps} {...size} />
        )
      }
      onVideoClick={({ item }) => item && onPick(item)}
      onVideoRetry={({ id }) => onRetry(id)}
      onVideoDelete={({ id }) => onCancel(id)}
      allowDeleteWhileUploading
      uploadFailedLabel={t('media_sidebar.upload_error')}
      uploadRetryLabel={t('native-editor:retry')}
    />
  )
}
