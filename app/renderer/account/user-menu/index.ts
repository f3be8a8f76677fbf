export { UserMenu } from './user-menu.tsx'
