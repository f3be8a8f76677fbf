/*
 * Shows the transform form for a single selected visual clip, and only the header otherwise. The
 * form gets the clip as its selected cell shows it, together with the id and cell its edits must
 * address, and the measured boxes that hold just this clip.
 */
import { isVisualClip } from '@kavrix/editor-document'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import type { SidePanelProps } from '../../../host/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { PanelBody, PanelFrame } from '../../parts/index.ts'
import { shownPartOf, useSelectedItemsAtPlayhead } from '../placement/index.ts'
import { TransformForm } from './transform-form.tsx'

export function EditorPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('native-editor')
  // Kept here rather than in the form, so the choice survives while the form is unmounted for lack
  // of a fitting selection.
  const [isLinked, setLinked] = useState(true)
  const selected = useSelectedItemsAtPlayhead(host)
  const only = selected.boxes.length === 1 ? selected.boxes[0] : undefined
  return (
    <PanelFrame>
      <PanelHeader title={t('editor_form.title')} onClose={onClose} />
      {only && isVisualClip(only.item) && (
        <PanelBody className="gap-3">
          <TransformForm
            host={host}
            clip={shownPartOf(only.item, only.cell)}
            part={{ id: only.item.id, cell: only.cell }}
            disabled={only.locked}
            selected={selected}
            isLinked={isLinked}
            onLink={setLinked}
          />
        </PanelBody>
      )}
    </PanelFrame>
  )
}
