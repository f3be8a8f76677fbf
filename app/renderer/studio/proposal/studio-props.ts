import type { PrompterSize } from './prompter/index.ts'
import type { Saving } from './save-progress-panel.tsx'
import type { ToolsProps } from './tools/index.ts'

export type ScriptEditing = { text: string; onSave: (text: string) => void }

export type ProposalStudioViewProps = ToolsProps & {
  breadcrumb: string
  title: string
  finishLabel?: string
  onClose: () => void
  /** Keeps the back button on wide windows. */
  isCloseOnDesktop?: boolean
  chat?: { isHidden: boolean; onShow: () => void; onOpenMobile: () => void } | null
  prompterSize: PrompterSize
  limitReachedText?: string | null
  saving?: Saving | null
  /** With it, a compact window shows the full-screen camera. */
  scriptEditing?: ScriptEditing | null
}
