/*
 * Lets the user choose where a video comes from and passes that choice to the host. The first page
 * lists YouTube, Twitch and a file; the chosen source decides which second page follows, if one is
 * needed. Whether the host accepts links changes both the descriptions and the route. Every
 * outcome leaves through one function that closes the dialog, returns to the first page and then
 * calls the host.
 */
import { UploadIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { TwitchIcon, YouTubeIcon } from '../../../design-system/index.ts'
import type { VideoLinkSource } from '../links/index.ts'
import { ImportDialogFrame } from '../pieces/import-dialog-frame.tsx'
import { ImportSourceOption } from '../pieces/import-source-option.tsx'
import { ImportStepHeader } from '../pieces/import-step-header.tsx'
import { LinkDownloadPanel } from './link-download-panel.tsx'
import { YoutubeUploadHelp } from './youtube-upload-help.tsx'

/**
 * The title is null when it is not known, as with a link that was typed in.
 */
export type DownloadLink = (source: VideoLinkSource, link: string, title: string | null) => void

export type ImportVideoDialogProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  isTwitchConnected: boolean
  onPick: (choice: 'file' | 'twitch') => void
  onDropFile: (file: File) => void
  /** With it the dialog takes links; without, YouTube asks for the file and Twitch is handed back. */
  onDownloadLink?: DownloadLink
}

export function ImportVideoDialog({
  open,
  onOpenChange,
  isTwitchConnected,
  onPick,
  onDropFile,
  onDownloadLink,
}: ImportVideoDialogProps) {
  // Null means the list of sources. The dialog can stay mounted while closed, so this has to be
  // reset on closing or the next opening would start on the old page.
  const [source, setSource] = useState<VideoLinkSource | null>(null)
  const back = () => setSource(null)

  // The dialog is told to close before the host's callback runs, so whatever the callback opens
  // does not compete with this one. Called without an argument, it is a plain dismissal.
  function closeThen(handOver?: () => void): void {
    onOpenChange(false)
    back()
    handOver?.()
  }

  const pick = (choice: 'file' | 'twitch') => closeThen(() => onPick(choice))

  // Twitch gets a second page only when links are taken. Without onDownloadLink its option closes
  // the dialog and reports "twitch", so source stays null and the host goes on from there.
  function page() {
    if (source === null) {
      return (
        <ImportOptions
          takesLinks={onDownloadLink !== undefined}
          isTwitchConnected={isTwitchConnected}
          onYoutube={() => setSource('youtube')}
          onTwitch={() => (onDownloadLink ? setSource('twitch') : pick('twitch'))}
          onFile={() => pick('file')}
        />
      )
    }
    // The key gives each source its own panel state, so text typed for one is not carried to the
    // other. In the branch without links the source is YouTube, which is why the help page needs
    // no source.
    return onDownloadLink ? (
      <LinkDownloadPanel
        key={source}
        source={source}
        onBack={back}
        onDownload={(link, title) => closeThen(() => onDownloadLink(source, link, title))}
      />
    ) : (
      <YoutubeUploadHelp
        onBack={back}
        onChooseFile={() => pick('file')}
        onDropFile={(file) => closeThen(() => onDropFile(file))}
      />
    )
  }

  return (
    <ImportDialogFrame
      open={open}
      onOpenChange={(isOpen) => (isOpen ? onOpenChange(true) : closeThen())}
    >
      {page()}
    </ImportDialogFrame>
  )
}

type ImportOptionsProps = {
  /**
   * Selects the set of descriptions only; what a press does is decided by the callbacks.
   */
  takesLinks: boolean
  isTwitchConnected: boolean
  onYoutube: () => void
  onTwitch: () => void
  onFile: () => void
}

function ImportOptions({
  takesLinks,
  isTwitchConnected,
  onYoutube,
  onTwitch,
  onFile,
}: ImportOptionsProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home.import' })
  // Used only when links are not taken, because then the Twitch option leads straight to the
  // channel: to pick a stream if it is connected, otherwise to connect it.
  const twitchChannel = isTwitchConnected ? 'pick_stream' : 'connect'
  return (
    <>
      <ImportStepHeader title={t('title')} description={t('subtitle')} />
      <OptionGroup label={t('channels')}>
        <ImportSourceOption
          icon={<YouTubeIcon />}
          title={t('youtube')}
          description={t(takesLinks ? 'youtube_local_description' : 'youtube_description')}
          onClick={onYoutube}
        />
        <ImportSourceOption
          icon={<TwitchIcon />}
          title={t('twitch')}
          description={t(takesLinks ? 'twitch_local_description' : twitchChannel)}
          onClick={onTwitch}
        />
      </OptionGroup>
      <OptionGroup label={t('other')}>
        <ImportSourceOption
          icon={<UploadIcon />}
          title={t('file')}
          description={t(takesLinks ? 'file_local_description' : 'file_description')}
          onClick={onFile}
        />
      </OptionGroup>
    </>
  )
}

function OptionGroup({ label, children }: { label: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-2">
      <h3 className="text-caption-highlight text-on-surface-muted">{label}</h3>
      {children}
    </section>
  )
}
