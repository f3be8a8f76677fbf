/*
 * Maps each studio tool to its icon and label key, and derives the StudioTool type from the keys.
 */
import { CircleCheckIcon, MessageCircleIcon, MonitorIcon, ScrollTextIcon } from 'lucide-react'

/**
 * The const assertion keeps labels as literal types.
 */
export const STUDIO_TOOLS = {
  chat: { Icon: MessageCircleIcon, label: 'project.chat' },
  script: { Icon: ScrollTextIcon, label: 'record_chat.tools.script' },
  screen: { Icon: MonitorIcon, label: 'record_chat.tools.screen' },
  checks: { Icon: CircleCheckIcon, label: 'record_chat.tools.checks' },
} as const

export type StudioTool = keyof typeof STUDIO_TOOLS

/**
 * A separate list, as the order differs from that of the keys above.
 */
export const STUDIO_TOOL_ORDER: readonly StudioTool[] = ['script', 'chat', 'screen', 'checks']
