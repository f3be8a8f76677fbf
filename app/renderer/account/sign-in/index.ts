export { DesktopSignInScreen, type DesktopSignInScreenProps } from './desktop-sign-in-screen.tsx'
export { desktopSignInLoader } from './sign-in-loader.ts'
