export type SpeechListener = {
  /** What has been understood so far. A final text is the last one. */
  onText: (text: string, isFinal: boolean) => void;
  /** Told the recogniser's code for what went wrong. */
  onError: (code: string) => void;
  onEnd: () => void;
};

export type Listening = {
  /** Ends the listening; a last text still comes. */
  stop: () => void;
  /** Ends it at once; the listener is told nothing more. */
  discard: () => void;
};

export type SpeechPlatform = {
  supported: boolean;
  askForMicrophone(): Promise<boolean>;
  /** The recognisers that are installed, by the names of their packages; empty where none can be chosen. */
  recognisers(): string[];
  /** Listens to one utterance in Persian; without a `recogniser` with the one that the user has set. */
  listen(listener: SpeechListener, recogniser?: string): Listening;
};
