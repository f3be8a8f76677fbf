/*
 * Picks the layout of the recording studio from the window's width and the state of the session. A
 * narrow window with an editable script gets the phone camera screen. Otherwise a header stands
 * above the progress of a save or above the review and the stage, with the tools in a rail or, in
 * a narrow window, in tabs and a drawer. Presses travel back through the session and the callbacks
 * in the props.
 */
import { ArrowLeftIcon, MessageCircleIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, cn, IconButton, useIsBelowDesktop } from '../../design-system/index.ts'
import { ShortcutsButton } from './controls/index.ts'
import { DesktopStage } from './desktop-stage.tsx'
import { CameraStudioScreen } from './phone/index.ts'
import { TakeReview } from './review/index.ts'
import { SaveProgressPanel } from './save-progress-panel.tsx'
import type { ProposalStudioViewProps } from './studio-props.ts'
import {
  STUDIO_TOOL_ORDER,
  StudioToolsDrawer,
  StudioToolsRail,
  StudioToolTabs,
} from './tools/index.ts'

/** Keeps nothing itself: the recorder holds the take, whichever layout shows it. */
export function ProposalStudioView(props: ProposalStudioViewProps) {
  const { session, saving, scriptEditing } = props
  const isCompact = useIsBelowDesktop()
  // Decided before `saving` is looked at, so the phone screen receives a running save among its
  // props. Passing `scriptEditing` again by name hands on the type that this check has narrowed.
  if (isCompact && scriptEditing) {
    return <CameraStudioScreen {...props} scriptEditing={scriptEditing} />
  }
  // While a part plays, the stage is hidden by a class and stays mounted, so its video element and
  // state are still there afterwards.
  return (
    <div className="flex size-full min-h-0 min-w-0 flex-1 flex-col text-on-surface">
      <StudioHeader {...props} />
      <div className="@container flex min-h-0 flex-1 overflow-hidden border-outline bg-surface-variant lg:mx-3 lg:mb-3 lg:rounded-panel lg:border">
        {saving ? (
          <SaveProgressPanel {...saving} />
        ) : (
          <>
            <TakeReview session={session} />
            <div
              className={cn(
                'toasts-within [container-type:size] relative grid min-w-0 flex-1 place-items-center',
                session.isPlaying && 'hidden',
              )}
            >
              <DesktopStage {...props} hasCueOnDesktop />
              <ShortcutsButton hasPrompter={session.hasPrompter} />
            </div>
            {!isCompact && <StudioToolsRail {...props} />}
          </>
        )}
      </div>
      {isCompact && !saving && <CompactTools {...props} />}
    </div>
  )
}

/**
 * Going back is locked while the session is rolling or a save runs; finishing is locked until the
 * session allows it and during a save. The chat button needs a hidden chat and a wide window, and
 * the back button leaves wide windows unless `isCloseOnDesktop` is set.
 */
function StudioHeader({ session, chat, saving, ...props }: ProposalStudioViewProps) {
  const { t } = useTranslation('workspace')
  return (
    <header className="flex h-13 shrink-0 items-center gap-2 px-3">
      <IconButton
        size="sm"
        variant="ghost"
        intent="neutral"
        aria-label={t('record_chat.back')}
        title={t('record_chat.back')}
        disabled={session.isRolling || Boolean(saving)}
        className={cn(!props.isCloseOnDesktop && 'lg:hidden')}
        onClick={props.onClose}
      >
        <ArrowLeftIcon />
      </IconButton>
      {chat?.isHidden && (
        <Button
          size="sm"
          variant="tinted"
          intent="basic"
          className="max-lg:hidden"
          onClick={chat.onShow}
        >
          <MessageCircleIcon />
          {t('project.chat')}
        </Button>
      )}
      <div className="flex min-w-0 flex-1 items-center gap-2 pl-1 text-body-2">
        <span className="shrink-0 text-on-surface-muted max-md:hidden">{props.breadcrumb}</span>
        <span aria-hidden className="text-outline-high max-md:hidden">
          /
        </span>
        <h1 className="truncate font-semibold">{props.title}</h1>
      </div>
      <Button
        size="sm"
        className="shrink-0"
        disabled={!session.canFinish || Boolean(saving)}
        onClick={() => void session.parts.finishTake()}
      >
        {props.finishLabel ?? t('record_chat.finish')}
      </Button>
    </header>
  )
}

function CompactTools(props: ProposalStudioViewProps) {
  const { session, chat } = props
  // A tool with a falsy entry gets no tab; the order comes from `STUDIO_TOOL_ORDER`. With a script
  // panel but neither chat nor screen support, 'script' and 'checks' remain.
  const offers = {
    script: props.scriptPanel,
    chat,
    screen: session.screen.isSupported,
    checks: true,
  }
  // The chat opens by its own callback and leaves `tool` as it is. The other tabs report their
  // choice, which returns as `props.tool` for the tabs and the drawer alike.
  return (
    <>
      <StudioToolTabs
        isBar
        items={STUDIO_TOOL_ORDER.filter((tool) => offers[tool])}
        active={props.tool}
        hasWarning={session.hasWarning}
        onSelect={(tool) => (tool === 'chat' ? chat?.onOpenMobile() : props.onToolChange(tool))}
      />
      <StudioToolsDrawer {...props} />
    </>
  )
}
