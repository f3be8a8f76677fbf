export { UserAvatar, userInitialsOf } from '../settings-kit/user-avatar.tsx'
export { UserMenu } from './user-menu.tsx'
