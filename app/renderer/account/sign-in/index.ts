export { DesktopSignInScreen } from './desktop-sign-in-screen.tsx'
