/*
 * Puts the scene picker above two lists of layouts, all working on the same `choices`. Picking a
 * scene there changes which layouts are recommended and what their pictures show, and picking a
 * layout in either list changes the framing in the editor. One `live` reader serves both halves:
 * it paints into the editor's canvas and feeds the previews.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'

import type { Project } from '../../foundation/api/index.ts'
import { useLayoutPreviewFrame } from '../framing/source/index.ts'
import { splitRecommendedLayouts } from '../layouts/geometry/index.ts'
import { HighlightsLayoutPicker } from '../layouts/index.ts'
import { LayoutPreview } from './layout-preview.tsx'
import { ScenePicker } from './scene-picker.tsx'
import { type FramingSource, useFramingTool } from './use-framing-tool.ts'

type ReframePanelProps = { project: Project; document: EditorDocument; source: FramingSource }

export function ReframePanel({ project, document, source }: ReframePanelProps) {
  const { t } = useTranslation('collection_v2')
  const { choices, live, displayAspect } = useFramingTool(project, document, source)
  // Read anew for each scene, this stands in for the previews while the live canvas has no frame.
  const still = useLayoutPreviewFrame(live.readSettledFrame, choices.sceneIndex)
  const { recommended, others } = splitRecommendedLayouts(choices.orderedLayoutIds)
  // Shared by both lists, so a layout is marked as selected in whichever list it falls. Only the
  // recommended list gets live previews.
  const picking = { selectedId: choices.framing.layoutId, onSelect: choices.selectLayout }

  return (
    <div className="flex min-h-0 flex-1 flex-col max-md:overflow-y-auto">
      <ScenePicker
        choices={choices}
        sourceAspect={source.aspect}
        displayAspect={displayAspect}
        canvasRef={live.paintInto}
      />
      <div className="scrollbar-thin flex flex-col gap-5 border-t border-outline py-4 max-md:px-4 md:scroll-column md:min-h-0 md:flex-1">
        <LayoutSection title={t('framing.recommended')}>
          <HighlightsLayoutPicker
            {...picking}
            className="-mx-0.5"
            orderedIds={recommended}
            renderVisual={(layoutId) => (
              <LayoutPreview
                framing={choices.framingForLayout(layoutId)}
                displayAspect={displayAspect}
                live={live}
                still={still}
              />
            )}
          />
        </LayoutSection>
        <LayoutSection title={t('framing.all_layouts')}>
          <HighlightsLayoutPicker {...picking} orderedIds={others} className="-mx-0.5" />
        </LayoutSection>
      </div>
    </div>
  )
}

function LayoutSection({ title, children }: { title: string; children: ReactNode }) {
  // Each section needs its own id: the heading names the section, and without a name a section is
  // no region for assistive technology.
  const titleId = useId()
  return (
    <section aria-labelledby={titleId}>
      <h3 id={titleId} className="mb-2.5 text-caption-highlight text-on-surface-muted">
        {title}
      </h3>
      {children}
    </section>
  )
}
