export { createGoogleSignIn, type GoogleSignIn } from './google-sign-in.ts'
