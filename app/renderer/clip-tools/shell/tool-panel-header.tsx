/*
 * Frames a tool's content as the tab panel that belongs to its tab, with the tool's name and an
 * optional button to finish. The content is keyed by tool, so a change of tool mounts it anew and
 * plays the entry transition.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn } from '../../design-system/index.ts'
import type { ClipsStudioTool } from '../studio/index.ts'
import { toolTabIdOf } from './tool-tab.tsx'

type ToolPanelHeaderProps = { tool: ClipsStudioTool; onDone?: () => void; children: ReactNode }

/** A tool under its name, beside the stage. */
export function ToolPanelHeader({ tool, onDone, children }: ToolPanelHeaderProps) {
  const { t } = useTranslation('collection_v2')
  // The quality panel opens with its own headline, so its title is kept for screen readers only.
  // The row then has no height, unless a "done" button needs the room.
  const isUntitled = tool === 'quality'
  // The panel is named by the id of the tab, so that tab has to be on the page while the panel is.
  return (
    <div
      role="tabpanel"
      aria-labelledby={toolTabIdOf(tool)}
      className="flex h-full min-h-0 min-w-0 flex-1 flex-col"
    >
      <div
        className={cn(
          'flex shrink-0 items-center gap-3 px-4',
          (!isUntitled || onDone) && 'h-12 pt-1',
        )}
      >
        <h2 className={isUntitled ? 'sr-only' : 'text-body-1 font-semibold'}>
          {t(`tools.${tool}`)}
        </h2>
        {onDone && (
          <Button size="sm" variant="ghost" className="ml-auto" onClick={onDone}>
            {t('tools.done')}
          </Button>
        )}
      </div>
      <div
        key={tool}
        className="flex min-h-0 flex-1 flex-col duration-200 motion-safe:transition-[opacity,translate] starting:translate-x-2 starting:opacity-0"
      >
        {children}
      </div>
    </div>
  )
}
