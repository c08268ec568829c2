const regexAfter = new Set('(,=:[!&|?{};+-*%<>~^');
const statementBreakers = new Set('([,=+-*/?:&|!.<>%^~');

const identifierStart = /[A-Za-z_$]/;
const identifierPart = /[\w$]*/y;
const comment = /\/\/[^\n]*|\/\*[\s\S]*?(?:\*\/|$)/y;
const regexLiteral = /\/(?:\\[\s\S]?|\[(?:\\[\s\S]?|[^\]\\\n])*\]?|[^/[\\\n])*\/?[\w$]*/y;
/** A string that is never closed ends with its line. */
const quotedString = /"(?:\\[\s\S]?|[^"\\\n])*["\n]?|'(?:\\[\s\S]?|[^'\\\n])*['\n]?/y;
const templateText = /(?:\\[\s\S]?|\$(?!\{)|[^`\\$])*/y;
/** The parenthesis must have arrived: until then the word may still grow into another name. */
const sayCallOpening = /say\s*\(/y;

/** What `lastSignificant` holds after a word, a string or a regular expression. */
const operand = 'a';

/** The positions of the say calls that begin a statement outside every bracket, string and comment. */
export function findTopLevelSays(source: string): number[] {
  return new SayScanner(source).scan();
}

/** Just enough of a lexer to tell code from text and to count brackets. */
class SayScanner {
  private readonly says: number[] = [];
  /** The bracket depth at which each open template substitution began. */
  private readonly templateDepths: number[] = [];
  private position = 0;
  private depth = 0;
  private lastSignificant = ';';
  private hasNewlineSince = true;

  constructor(private readonly source: string) {}

  scan(): number[] {
    while (this.position < this.source.length) this.step(this.source.charAt(this.position));
    return this.says;
  }

  private step(character: string): void {
    switch (character) {
      case '\n':
        this.hasNewlineSince = true;
        this.position++;
        break;
      case ' ':
      case '\t':
      case '\r':
        this.position++;
        break;
      case '/':
        this.readSlash();
        break;
      case '"':
      case "'":
        this.readOperand(quotedString);
        break;
      case '`':
        this.readTemplateText();
        break;
      case '(':
      case '[':
      case '{':
        this.depth++;
        this.readPunctuation(character);
        break;
      case ')':
      case ']':
      case '}':
        this.readClosingBracket(character);
        break;
      default:
        if (identifierStart.test(character)) this.readWord();
        else this.readPunctuation(character);
    }
  }

  private readSlash(): void {
    if (this.skip(comment)) return;
    if (regexAfter.has(this.lastSignificant)) this.readOperand(regexLiteral);
    else this.readPunctuation('/');
  }

  private readClosingBracket(bracket: string): void {
    this.depth = Math.max(0, this.depth - 1);
    if (bracket === '}' && this.templateDepths.at(-1) === this.depth) {
      this.templateDepths.pop();
      this.readTemplateText();
    } else {
      this.readPunctuation(bracket);
    }
  }

  /** From a backquote, or the brace that ends a substitution, to the template's end or its next substitution. */
  private readTemplateText(): void {
    this.position++;
    this.skip(templateText);
    if (this.source.charAt(this.position) === '$') {
      this.templateDepths.push(this.depth++);
      this.position += 2;
    } else {
      this.position++;
      this.markSignificant(operand);
    }
  }

  private readWord(): void {
    if (this.depth === 0 && this.isAtStatementStart() && this.isAt(sayCallOpening)) this.says.push(this.position);
    this.readOperand(identifierPart);
  }

  private isAtStatementStart(): boolean {
    const last = this.lastSignificant;
    return last === ';' || last === '}' || (this.hasNewlineSince && !statementBreakers.has(last));
  }

  private readOperand(pattern: RegExp): void {
    this.skip(pattern);
    this.markSignificant(operand);
  }

  private readPunctuation(character: string): void {
    this.position++;
    this.markSignificant(character);
  }

  private markSignificant(character: string): void {
    this.lastSignificant = character;
    this.hasNewlineSince = false;
  }

  private isAt(pattern: RegExp): boolean {
    pattern.lastIndex = this.position;
    return pattern.test(this.source);
  }

  private skip(pattern: RegExp): boolean {
    if (!this.isAt(pattern)) return false;
    this.position = pattern.lastIndex;
    return true;
  }
}
