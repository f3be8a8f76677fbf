import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import type { PanelId } from './workspace-panels.ts'
import { useWorkspacePanels } from './workspace-panels-provider.tsx'

export type PanelResizeHandleProps = { panel: PanelId; side?: 'left' | 'right'; label: string }

export function PanelResizeHandle({ panel, side = 'right', label }: PanelResizeHandleProps) {
  const { t } = useTranslation('workspace')
  const { draggingPanel, startDrag, resetWidth } = useWorkspacePanels()
  return (
    <div
      role="separator"
      aria-orientation="vertical"
      aria-label={label}
      title={t('panels.resize_hint')}
      className={cn(
        'group/handle absolute inset-y-0 z-10 w-2 cursor-col-resize touch-none',
        side === 'right' ? '-right-2' : '-left-2',
      )}
      onPointerDown={(event) => {
        // The pointer keeps the handle's cursor wherever it goes.
        event.currentTarget.setPointerCapture(event.pointerId)
        startDrag(panel, event)
      }}
      onDoubleClick={() => resetWidth(panel)}
    >
      <span
        className={cn(
          'absolute inset-y-0 left-[3px] w-0.5 bg-transparent transition-colors duration-150 group-hover/handle:bg-main',
          draggingPanel === panel && 'bg-main',
        )}
      />
    </div>
  )
}
