/*
 * Draws the side panel that brings media into a project and lists what is there by kind. Dropped
 * files, recordings and phone imports all go to the intake at `host.media.uploads`, whose snapshot
 * the panel subscribes to, so a running or failed upload appears without further state here. The
 * open tab is plain state that the paths bringing media in also move, to the kind that has just
 * arrived. Deleting takes two steps: `askToRemove` stores a `Removal`, and `remove` acts on it
 * once the dialog is confirmed.
 */
import { mediaClipIds, type MediaKind } from '@kavrix/editor-document'
import { type DragEvent, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { FileDropProvider, showToast, TabList } from '../../../design-system/index.ts'
import { RecordOverlayButton } from '../../../studio/record-button/index.ts'
import { writeMediaDrag } from '../../commands/index.ts'
import type { EditorHost, SidePanelProps } from '../../host/index.ts'
import {
  acceptedUploadTypes,
  type IntakeUpload,
  leaveToList,
  uploadSizeLimit,
} from '../../intake/index.ts'
import { describeMediaAsset } from '../../media-resolution/index.ts'
import { PanelHeader, useMayAddMedia } from '../../parts/index.ts'
import { PanelBody } from '../parts/index.ts'
import { FailedUploads, MediaFailures } from './failure-lists.tsx'
import { ImportFromComputerButton } from './import-from-computer-button.tsx'
import { MediaDropArea } from './media-drop-area.tsx'
import { AudioList, ImageList, VideoList } from './media-lists.tsx'
import { type MediaReferences, useMediaReferences } from './media-references.ts'
import { PhoneImportPopover, usePhoneImportBridge } from './phone-import.tsx'
import { type Removal, RemovalDialog } from './removal-dialog.tsx'

/**
 * The order of the keys is the order of the tabs on screen, and each key also ends a translation
 * key, as in `media_sidebar.videos`. A kind should stand in one entry alone, since `tabOf` takes
 * the first tab that lists it.
 */
const myMediaTabs = {
  videos: { kinds: ['video'], List: VideoList },
  audio: { kinds: ['audio'], List: AudioList },
  images: { kinds: ['image', 'gif'], List: ImageList },
}

type Tab = keyof typeof myMediaTabs

const TABS = Object.keys(myMediaTabs) as Tab[]
const PHONE_KINDS = { VIDEO: 'video', IMAGE: 'image', AUDIO: 'audio' } as const

/** Takes a media kind or a MIME type. */
const tabOf = (type: string): Tab =>
  TABS.find((tab) => myMediaTabs[tab].kinds.includes(type.split('/')[0]!)) ?? 'images'

export function MyMediaPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const intake = host.media.uploads
  const uploads = useSyncExternalStore(intake.subscribe, intake.getSnapshot)
  const media = useMediaReferences(host)
  const [tab, setTab] = useState<Tab>('videos')
  const [removal, setRemoval] = useState<Removal>()
  const mayAdd = useMayAddMedia(host)
  // A phone import arrives with its hash and URL, so it is handed over through `receive` and not
  // `upload`. The category 'AUDIO', for instance, becomes the kind 'audio' and opens the audio
  // tab. Permission is not asked here, because the popover asks `mayAdd` before it opens.
  const phone = usePhoneImportBridge(intake.projectId, ({ hash, url, category, fileName }) => {
    const kind = PHONE_KINDS[category]
    // The name is left out altogether when the file name is missing or empty.
    intake.receive({ hash, url, kind, ...(fileName && { name: fileName }) })
    setTab(tabOf(kind))
  })

  function upload(files: readonly File[]): void {
    if (!mayAdd()) return
    host.run(() => {
      intake.upload(files)
      // Of several files the last decides the tab: 'audio/mpeg' is cut to 'audio' and opens the
      // audio tab. A file without a type matches no kind and falls to the images tab.
      const last = files.at(-1)
      if (last) setTab(tabOf(last.type))
    })
  }

  // `mayAdd` is not asked here, as the record button already receives it as `mayRecord`.
  function takeRecording(file: File, cut?: Promise<File>): void {
    leaveToList(intake.record(file, cut))
    setTab('videos')
  }

  function askToRemove(id: string): void {
    // Uploads are looked up first, so an id found among them leads to a cancellation and never
    // reaches the checks on library media.
    if (uploads.some((entry) => entry.id === id)) return setRemoval({ id, kind: 'upload' })
    // Asked first: what has left the library cannot go back to it.
    const reference = media.documentReference(id)
    // Media the document does not refer to goes straight to the dialog. For media it does refer
    // to, `canRemove` decides, and a refusal ends in the toast without any dialog.
    if (!reference || host.media.canRemove(id)) return setRemoval({ id, kind: 'media' })
    showToast({
      status: 'alert',
      title: t('media_sidebar.needed_title', { name: reference.name ?? id }),
      description: t('media_sidebar.needed_hint'),
    })
  }

  function remove({ kind, id }: Removal): void {
    // Closes the dialog before the work starts. The removal comes in as an argument, so clearing
    // the state does not lose it.
    setRemoval(undefined)
    host.run(() => (kind === 'upload' ? intake.cancel(id) : media.remove(id)))
  }

  // An upload may end while the question whether to cancel it is open.
  const hasEnded = removal?.kind === 'upload' && !uploads.some(({ id }) => id === removal.id)

  return (
    <FileDropProvider
      multiple
      returnNewFilesOnly
      variant="minimal"
      accept={acceptedUploadTypes}
      maxSizeInMb={uploadSizeLimit / 1024 ** 2}
      className="h-full min-h-0 items-stretch justify-start"
      onFilesChange={upload}
    >
      <PanelHeader title={t('sidebar.my_media')} onClose={onClose} />
      <div className="flex flex-col gap-2 px-4 pt-1 pb-3">
        <RecordOverlayButton
          projectId={host.storageProjectId}
          mayRecord={mayAdd}
          onFileRecorded={takeRecording}
        />
        <PhoneImportPopover
          {...phone}
          onOpenChange={(isOpen) => (!isOpen || mayAdd()) && phone.onOpenChange(isOpen)}
        />
        <ImportFromComputerButton host={host} mayAdd={mayAdd} />
      </div>
      <FailedUploads
        uploads={uploads.filter(({ status }) => status === 'failed')}
        onRetry={intake.retry}
        onCancel={askToRemove}
      />
      <TabList
        isFullWidth
        className="mx-4"
        ariaLabel={t('sidebar.my_media')}
        tabs={TABS.map((value) => ({ value, label: t(`media_sidebar.${value}`) }))}
        value={tab}
        onChange={setTab}
      />
      <PanelBody key={tab} role="tabpanel" aria-label={t(`media_sidebar.${tab}`)} className="pt-3">
        <TabContent host={host} tab={tab} media={media} uploads={uploads} onDelete={askToRemove} />
      </PanelBody>
      <MediaFailures host={host} />
      {removal && !hasEnded && (
        <RemovalDialog
          kind={removal.kind}
          isInVideo={mediaClipIds(host.project, removal.id).length > 0}
          onClose={() => setRemoval(undefined)}
          onConfirm={() => remove(removal)}
        />
      )}
    </FileDropProvider>
  )
}

type TabContentProps = {
  host: EditorHost
  tab: Tab
  media: MediaReferences
  uploads: readonly IntakeUpload[]
  onDelete: (id: string) => void
}

function TabContent({ host, tab, media, uploads, onDelete }: TabContentProps) {
  const { kinds, List } = myMediaTabs[tab]
  const isOfTab = ({ kind }: { kind: MediaKind }) => kinds.includes(kind)
  const references = media.references.filter(isOfTab)
  // Failed uploads are left out because `FailedUploads` lists them above the tabs. A tab whose
  // only entries have failed therefore shows the bare drop area.
  const running = uploads.filter((upload) => isOfTab(upload) && upload.status !== 'failed')
  if (references.length + running.length === 0) return <MediaDropArea />

  // Fills the drag with what a drop target needs. An item the document has no reference for cannot
  // be dragged, and preventing the default stops the drag before it starts.
  function startDrag({ id }: { id: string }, event: DragEvent): void {
    const reference = media.documentReference(id)
    if (!reference) return event.preventDefault()
    const opened = host.editor?.getMedia().get(id)
    const asset = opened && describeMediaAsset(opened)
    // Stays undefined when no editor is open, when the editor does not hold the media, or when its
    // description has no duration.
    const durationTicks = asset && 'durationTicks' in asset ? asset.durationTicks : undefined
    writeMediaDrag(event, { from: 'library', assetId: id, kind: reference.kind, durationTicks })
  }

  return (
    <MediaDropArea>
      <List
        host={host}
        references={references}
        uploads={running}
        onInsert={({ id }) => host.run(() => media.insert(id))}
        onDelete={({ id }) => onDelete(id)}
        onDragStart={startDrag}
      />
    </MediaDropArea>
  )
}
