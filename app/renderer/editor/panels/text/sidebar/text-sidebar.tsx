/*
 * Offers plain title and subtitle buttons and, outside project mode, the catalogue of animated
 * texts. The panel shows either the collections with a list of all texts, or one opened collection
 * with a way back. Plain texts are placed at once, while animated ones go through the host's media
 * processing and are marked busy until that settles. Both paths start inside `host.run`, which is
 * where their failures end up.
 */
import { placeItem } from '@kavrix/editor-document'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../../design-system/index.ts'
import { newRowAboveTop, playheadTicks } from '../../../commands/index.ts'
import {
  type EditorHost,
  isProjectMode,
  type SidePanelProps,
  useEditorServices,
} from '../../../host/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { PanelBody, PanelFrame, PanelSection } from '../../parts/index.ts'
import { defaultTextClip, insertAnimatedText } from '../presets/index.ts'
import {
  type AnimatedTextAsset,
  type AnimatedTextCollection,
  animatedTextCollections,
} from './animated-text-assets.ts'
import { AnimatedTextGrid, AnimatedTextRow, type Insertions } from './animated-text-lists.tsx'

const DEFAULT_TEXTS = [
  { label: 'text_sidebar.title_button', fontSize: 200, look: 'h-12 text-headline-2 font-bold' },
  { label: 'text_sidebar.subtitle_button', fontSize: 120, look: 'h-10 text-body-2 font-medium' },
] as const

export function TextSidebar({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const hasCatalogue = !isProjectMode(useEditorServices())
  const [opened, setOpened] = useState<AnimatedTextCollection>()
  // Held here, above both views, so a text still being added stays busy when a collection is
  // opened or left.
  const insertions = useInsertions(host)

  if (opened) {
    return (
      <PanelFrame>
        <PanelHeader
          title={t(opened.title)}
          onBack={() => setOpened(undefined)}
          onClose={onClose}
        />
        <PanelBody>
          <AnimatedTextGrid collection={opened} insertions={insertions} />
        </PanelBody>
      </PanelFrame>
    )
  }
  return (
    <PanelFrame>
      <PanelHeader title={t('sidebar.text')} onClose={onClose} />
      <DefaultTextButtons host={host} />
      {hasCatalogue && (
        <PanelBody>
          {animatedTextCollections.map((collection) => (
            <PanelSection
              key={collection.facetValue}
              title={t(collection.title)}
              seeAll={{ label: t('assets_sidebar.see_all'), onClick: () => setOpened(collection) }}
            >
              <AnimatedTextRow collection={collection} insertions={insertions} />
            </PanelSection>
          ))}
          <PanelSection title={t('text_sidebar.all')}>
            <AnimatedTextGrid insertions={insertions} />
          </PanelSection>
        </PanelBody>
      )}
    </PanelFrame>
  )
}

function DefaultTextButtons({ host }: { host: EditorHost }) {
  const { t } = useTranslation('editor')
  const value = t('text_sidebar.default_text')
  return (
    <div className="flex shrink-0 flex-col gap-2 px-4 pb-3">
      {DEFAULT_TEXTS.map(({ label, fontSize, look }) => (
        <button
          key={label}
          type="button"
          className={cn(
            'focus-ring cursor-pointer rounded-field bg-wash/6 transition-colors hover:bg-wash/10',
            look,
          )}
          onClick={() => host.run(() => insertDefaultText(host, value, fontSize))}
        >
          {t(label)}
        </button>
      ))}
    </div>
  )
}

function insertDefaultText(host: EditorHost, value: string, fontSize: number): void {
  if (!host.editor) return
  // The id is made before the edit, so the new clip can be selected by it once the project has
  // changed.
  const text = { id: crypto.randomUUID(), value, fontSize, startTicks: playheadTicks(host) }
  // The row is worked out from the project being edited, and the clip gets a new row above the top
  // one rather than sharing an existing row.
  host.apply((project) =>
    placeItem(project, newRowAboveTop(project), defaultTextClip(project, text)),
  )
  host.select({ kind: 'items', ids: [text.id] })
}

function useInsertions(host: EditorHost): Insertions {
  const [busyIds, setBusyIds] = useState<ReadonlySet<string>>(new Set())
  function insert({ id, fileUrl }: AnimatedTextAsset): void {
    // A second click on a text that is still being added does nothing; other texts can be added
    // meanwhile.
    if (busyIds.has(id)) return
    // The update builds on the latest set, not on the one from this render. With `a` busy, adding
    // `b` gives both, and neither insertion wipes out the other's mark.
    setBusyIds((ids) => ids.union(new Set([id])))
    const add = async () => {
      // Thrown inside the async step, a missing file becomes a rejection that takes the same way
      // as a failed insertion: the mark is released and `host.run` gets the error.
      if (!fileUrl) throw new Error(`Animated text ${id} has no file`)
      await insertAnimatedText(host, fileUrl)
    }
    // Runs after success and failure alike; without it a failed text would stay disabled.
    const release = () => setBusyIds((ids) => ids.difference(new Set([id])))
    host.run(() => host.media.processing(add).finally(release))
  }
  return { busyIds, insert }
}
