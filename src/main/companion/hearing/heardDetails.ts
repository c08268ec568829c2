/** What is known of some words besides the words themselves. */
export interface HeardDetails {
  /** The recognizer's, from 0 to 1. */
  confidence?: number | null;
  /** A turn was acting when the keys went down, and was left running. */
  isStopDeferred: boolean;
}
