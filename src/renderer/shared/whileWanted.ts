/** Hands on the answer, unless the returned function was called first. An effect returns that as its clean-up. */
export function whileWanted<Answer>(request: Promise<Answer>, onAnswer: (answer: Answer) => void): () => void {
  let isWanted = true;
  void request.then((answer) => {
    if (isWanted) onAnswer(answer);
  });
  return () => {
    isWanted = false;
  };
}
