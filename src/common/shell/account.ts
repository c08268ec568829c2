export interface AccountState {
  isSignedIn: boolean;
  /** A browser sign-in, or the exchange of its code, is under way. */
  isSigningIn: boolean;
  userId: string | null;
  email: string | null;
  name: string | null;
  signInError: string | null;
}

export const signedOutAccountState: AccountState = {
  isSignedIn: false,
  isSigningIn: false,
  userId: null,
  email: null,
  name: null,
  signInError: null,
};
