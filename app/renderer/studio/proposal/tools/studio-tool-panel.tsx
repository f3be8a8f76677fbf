/*
 * Shows the selected studio tool in one of two frames: a rail at the side with its tabs, or a
 * sheet from the bottom. Both pass their props through panelToolOf to learn whether there is a
 * panel to open, and both render the same StudioToolPanel inside. The selection belongs to the
 * parent: closing a panel means calling onToolChange with null and waiting for the new tool prop.
 */
import { AnimatePresence, motion } from 'motion/react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { BottomSheet, Button } from '../../../design-system/index.ts'
import type { ProposalRecorder } from '../../capture/index.ts'
import { ScreenShareOptions } from './screen-share-options.tsx'
import { SetupChecklist } from './setup-checklist.tsx'
import { StudioToolTabs } from './studio-tool-tabs.tsx'
import { STUDIO_TOOLS, type StudioTool } from './studio-tools.ts'

export type ToolsProps = {
  session: ProposalRecorder
  /** What the teleprompter tool shows. Without it there is no such tool. */
  scriptPanel: ReactNode
  /**
   * Null and undefined both mean that no panel is open.
   */
  tool: StudioTool | null | undefined
  onToolChange: (tool: StudioTool | null) => void
}

const REVEAL = { duration: 0.3, ease: [0.22, 1, 0.36, 1] } as const
/**
 * Both the start and the end of the reveal, so a panel folds away the way it came.
 */
const FOLDED = { width: 0, opacity: 0 }

/** The selected tool, if it has something to show. */
function panelToolOf({ tool, scriptPanel }: ToolsProps): StudioTool | undefined {
  // Chat has no panel here, so selecting it closes the rail or sheet, as does script without a
  // scriptPanel.
  return !tool || tool === 'chat' || (tool === 'script' && !scriptPanel) ? undefined : tool
}

function StudioToolPanel({ tool, session, ...props }: ToolsProps & { tool: StudioTool }) {
  const { t } = useTranslation('workspace')
  const title = t(STUDIO_TOOLS[tool].label)
  return (
    <section role="tabpanel" aria-label={title} className="flex min-h-0 flex-1 flex-col">
      <div className="flex h-13 shrink-0 items-center justify-between pr-2 pl-4">
        <h2 className="text-body-1 font-semibold">{title}</h2>
        <Button size="sm" variant="ghost" onClick={() => props.onToolChange(null)}>
          {t('record_chat.tools.done')}
        </Button>
      </div>
      <div className="flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto px-4 pb-4 *:shrink-0">
        {tool === 'script' && props.scriptPanel}
        {tool === 'screen' && <ScreenShareOptions session={session} />}
        {tool === 'checks' && <SetupChecklist coach={session.coach} />}
      </div>
    </section>
  )
}

/**
 * Pressing the tab of the open tool closes it, as the press then reports null. While the outer box
 * animates its width, the inner one keeps its own, so the text doesn't rewrap: 700 px of container
 * width gives 300 px, within the limits of 256 and 339.
 */
export function StudioToolsRail(props: ToolsProps) {
  // AnimatePresence keeps the last panel mounted for its exit after this turns undefined.
  const tool = panelToolOf(props)
  return (
    <>
      <AnimatePresence initial={false}>
        {tool && (
          <motion.div
            initial={FOLDED}
            animate={{ width: 'auto', opacity: 1 }}
            exit={FOLDED}
            transition={REVEAL}
            className="shrink-0 overflow-hidden"
          >
            {/* Beside an open chat in a small window, it gives way before the picture does. */}
            <div className="flex h-full w-[clamp(256px,100cqw-400px,339px)] flex-col border-l border-outline bg-surface">
              <StudioToolPanel key={tool} {...props} tool={tool} />
            </div>
          </motion.div>
        )}
      </AnimatePresence>
      <StudioToolTabs
        items={props.scriptPanel ? ['script', 'screen', 'checks'] : ['screen', 'checks']}
        active={tool}
        hasWarning={props.session.hasWarning}
        onSelect={(pressed) => props.onToolChange(pressed === tool ? null : pressed)}
      />
    </>
  )
}

export function StudioToolsDrawer(props: ToolsProps) {
  const { t } = useTranslation('workspace')
  const tool = panelToolOf(props)
  // The sheet keeps its content while it slides away.
  const [shownTool, setShownTool] = useState(tool)
  // Setting state during render makes React render again at once, before the old tool can be
  // painted. The first test holds on to the last tool when the sheet closes; the second ends the
  // repetition.
  if (tool && tool !== shownTool) setShownTool(tool)
  return (
    <BottomSheet
      open={tool !== undefined}
      onOpenChange={(isOpen) => isOpen || props.onToolChange(null)}
      title={t('record_chat.tools.title')}
      className="max-h-[85dvh] max-w-lg"
    >
      {shownTool && <StudioToolPanel {...props} tool={shownTool} />}
      <div className="h-[env(safe-area-inset-bottom)] shrink-0" />
    </BottomSheet>
  )
}
