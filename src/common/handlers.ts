type Tagged = { type: string };

/** One handler for each member of a union tagged by `type`: a forgotten member does not compile. */
export type Handlers<Message extends Tagged, Result = void> = {
  [Type in Message['type']]: (message: Extract<Message, { type: Type }>) => Result;
};

export function dispatch<Message extends Tagged, Result>(
  handlers: Handlers<Message, Result>,
  message: Message,
): Result {
  // The compiler cannot see that a row and the message that names it belong together.
  const handle = handlers[message.type as Message['type']] as (message: Message) => Result;
  return handle(message);
}
