/*
 * Puts the import dialog, the channel picker and the refusal sheet together, and decides where a
 * chosen link goes. A Twitch link is handed to the server import and a YouTube link to a local
 * download, while a file goes back to the host. The host owns the open state of the import dialog;
 * the picker keeps its own in `useChannelVideos`.
 */
import type { ListedVideo } from '../../../foundation/api/index.ts'
import { useChannelVideos } from '../channel-picker/use-channel-videos.ts'
import {
  ImportRefusalSheet,
  ImportVideoDialog,
  SocialMediaVideosDialog,
} from '../deferred-dialogs.tsx'
import type { DownloadLink } from '../import-dialog/import-video-dialog.tsx'
import { twitchVideoUrl } from '../links/index.ts'
import type { ServerImport } from '../server-import/index.ts'

/** What a desktop composer does with a channel's video, a link and a refusal. */
export type LocalImportSources = {
  onChannelVideoPicked: (video: ListedVideo) => void
  onDownloadLink: DownloadLink
  serverImport: ServerImport
}

/** The service fetches from Twitch; a YouTube video is downloaded on this computer. */
export function importSourcesOf(
  serverImport: ServerImport,
  local: { downloadLink: (source: 'youtube', link: string, title: string | null) => unknown },
): LocalImportSources {
  return {
    serverImport,
    // A picked video is turned into its link, so from here on it runs like a pasted one, with the
    // same failure handling.
    onChannelVideoPicked: ({ id, title }) => serverImport.importLink(twitchVideoUrl(id), title),
    // The title passes along on both ways; `void` drops whatever the local download returns.
    onDownloadLink: (source, link, title) =>
      source === 'twitch'
        ? serverImport.importLink(link, title)
        : void local.downloadLink(source, link, title),
  }
}

type ImportSurfaceProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  onFilesPicked: (files: File[]) => void
  onChooseFile: () => void
}

type ImportChoiceProps = ImportSurfaceProps &
  Pick<LocalImportSources, 'onChannelVideoPicked'> & { onDownloadLink?: DownloadLink }

/** The import dialog together with the Twitch picker that it may hand over to. */
export function ImportChoice({
  onChannelVideoPicked,
  onFilesPicked,
  onChooseFile,
  ...dialog
}: ImportChoiceProps) {
  // The hook is called outside both dialogs, so one state supplies the connected flag, the opening
  // and the picker's own props.
  const twitch = useChannelVideos('twitch', onChannelVideoPicked)
  return (
    <>
      <ImportVideoDialog
        {...dialog}
        isTwitchConnected={twitch.isConnected}
        onPick={(choice) => (choice === 'twitch' ? twitch.open() : onChooseFile())}
        onDropFile={(file) => onFilesPicked([file])}
      />
      <SocialMediaVideosDialog {...twitch.dialogProps} />
    </>
  )
}

/**
 * `serverImport` is split off because `ImportChoice` does not take it. The refusal sheet gets the
 * same file callbacks as the dialog, so a file offered after a refused link reaches the host the
 * usual way.
 */
export function ComposerImportMenu({
  sources: { serverImport, ...sources },
  ...surface
}: ImportSurfaceProps & { sources: LocalImportSources }) {
  return (
    <>
      <ImportChoice {...surface} {...sources} />
      <ImportRefusalSheet
        serverImport={serverImport}
        onFilesPicked={surface.onFilesPicked}
        onChooseFile={surface.onChooseFile}
      />
    </>
  )
}
