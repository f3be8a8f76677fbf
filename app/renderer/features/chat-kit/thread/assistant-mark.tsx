import { Icon, type IconProps } from '../../../design-system/index.ts'

const BUBBLE =
  'M56 0h82a56 56 0 0 1 56 56v38a56 56 0 0 1-56 56h-12l-22 27a9 9 0 0 1-14 0l-22-27H56A56 56 0 0 1 0 94V56A56 56 0 0 1 56 0Z'
const eyeAt = (x: number) =>
  `M${x} 84a26 26 0 0 1 52 0a8 8 0 0 1-16 0a10 10 0 0 0-20 0a8 8 0 0 1-16 0Z`

export function AssistantMark(look: Pick<IconProps, 'size' | 'intent' | 'className'>) {
  return (
    <Icon {...look}>
      <svg viewBox="0 0 194 181" fill="currentColor">
        <path fillRule="evenodd" d={BUBBLE + eyeAt(36) + eyeAt(106)} />
      </svg>
    </Icon>
  )
}
