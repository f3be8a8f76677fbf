import { CameraIcon, Clapperboard, type LucideIcon, MicIcon, Type } from 'lucide-react'

export type HookKind = 'text' | 'moment' | 'intro' | 'over'

const ICONS: Record<HookKind, LucideIcon> = {
  text: Type,
  moment: Clapperboard,
  intro: CameraIcon,
  over: MicIcon,
}

export function HookKindIcon({ kind }: { kind: HookKind }) {
  const Glyph = ICONS[kind]
  return <Glyph aria-hidden className="size-4" />
}
