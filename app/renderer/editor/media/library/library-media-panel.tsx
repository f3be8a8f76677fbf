/*
 * Shows the media library of a project in tabs and puts the entry that is picked on the timeline
 * at the playhead. The tab items are worked out anew on each render from the host and the library,
 * so the chosen tab is the only state held here. Uploading, retrying and cancelling are passed on
 * to the library that the editor services provide.
 */
import { UploadIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { FilePickButton, TabList } from '../../../design-system/index.ts'
import { insertMediaAtPlayhead } from '../../commands/index.ts'
import { type SidePanelProps, useEditorServices } from '../../host/index.ts'
import { PanelHeader } from '../../parts/index.ts'
import { type LibraryPanelEntry, libraryPanelEntries } from './library-entries.ts'
import { LibraryMediaGrid, type LibraryTab } from './library-media-grid.tsx'

/**
 * The order here is the order of the tabs. Each value also ends a `media_sidebar.` translation
 * key, so renaming one needs a matching text.
 */
const TABS = [
  { value: 'videos', kinds: ['video'] },
  { value: 'audio', kinds: ['audio'] },
  { value: 'images', kinds: ['image', 'gif'] },
] as const

/** The media panel of a project that belongs to a conversation. */
export function LibraryMediaPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const library = useEditorServices().documentProject?.library
  const [chosen, setChosen] = useState<LibraryTab>('videos')
  if (!library) return null

  // The videos tab stays even when it is empty, so the list is never empty and `tabs[0]!` below
  // holds.
  const tabs = TABS.map(({ value, kinds }) => ({
    value,
    label: t(`media_sidebar.${value}`),
    items: libraryPanelEntries(host, library.media, kinds),
  })).filter(({ value, items }) => value === 'videos' || items.length > 0)
  // A chosen tab disappears with its last item, and videos is shown instead. `chosen` is left
  // alone, so the tab is shown again once it has items.
  const shown = tabs.find(({ value }) => value === chosen) ?? tabs[0]!

  function pick(entry: LibraryPanelEntry): void {
    host.run(async () => {
      const assetId =
        entry.kind === 'document' ? entry.id : await host.media.import(entry.media.reference)
      // Runs only after a library entry has been imported, because the insertion needs an asset
      // id. An entry of kind `document` already has one.
      insertMediaAtPlayhead(host, assetId)
    })
  }

  return (
    <div data-testid="library-media-panel" className="flex h-full min-h-0 flex-col">
      <PanelHeader title={t('sidebar.my_media')} onClose={onClose} />
      <div className="flex flex-col gap-2 px-4 pt-1">
        <FilePickButton
          multiple
          size="sm"
          className="w-full"
          accept={library.accept}
          onFileSelect={(files) => {
            library.upload([...files])
            // Goes to videos whatever was uploaded: an audio tab, for example, may not exist yet.
            setChosen('videos')
          }}
        >
          <UploadIcon aria-hidden />
          {t('media_sidebar.import_media')}
        </FilePickButton>
        <TabList
          tabs={tabs}
          value={shown.value}
          onChange={setChosen}
          ariaLabel={t('sidebar.my_media')}
        />
      </div>
      <div
        key={shown.value}
        role="tabpanel"
        aria-label={shown.label}
        className="min-h-0 flex-1 overflow-y-auto p-4 [scrollbar-gutter:stable]"
      >
        <LibraryMediaGrid
          host={host}
          tab={shown.value}
          items={shown.items}
          uploads={library.uploads}
          onPick={pick}
          onRetry={library.retry}
          onCancel={library.cancel}
        />
      </div>
    </div>
  )
}
