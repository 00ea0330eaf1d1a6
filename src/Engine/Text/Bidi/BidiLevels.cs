/*
 * Computes a level and a final class for each 16-bit unit of a text, all within the constructor;
 * afterwards the object is only read. Units are classified, isolates paired and the base level
 * found; then embeddings set the explicit levels, sequences of equal level are resolved, and
 * blanks and removed characters are levelled last. Each step relies on the ones before it. The
 * original classes stay as looked up, while Classes and Levels are rewritten on the way. Text that
 * can only run to the right skips all the later steps.
 */
using System;
using System.Collections.Generic;
using System.Text;

namespace Brimhold.Engine;

/// <summary>
/// Finds out which way each character of a paragraph runs, by the Unicode Bidirectional Algorithm (UAX #9); the names of its
/// rules stand beside the steps. Even levels run to the right, odd ones to the left.
/// </summary>
internal sealed class BidiLevels
{
    /// <summary>
    /// Deeper embeddings are counted but not applied. With 63 brackets open, one more makes
    /// FindBrackets give up on the whole sequence.
    /// </summary>
    private const int MostLevels = 125, MostBrackets = 63;

    private readonly string text;
    /// <summary>
    /// Not changed once the constructor has filled it. Later rules ask it what a character was
    /// before overrides and weak rules rewrote Classes: an isolate, a mark, a blank or a removed
    /// character.
    /// </summary>
    private readonly BidiClass[] original;
    /// <summary>For a character that begins an isolate the place of its end, and the other way round; -1 for none.</summary>
    private readonly int[] partners;

    /// <param name="baseLevel">null: the first letter decides.</param>
    public BidiLevels(string text, int? baseLevel)
    {
        this.text = text;
        Levels = new byte[text.Length];
        original = new BidiClass[text.Length];
        partners = new int[text.Length];
        var isPlain = true;
        for (var i = 0; i < text.Length; i++)
        {
            // Half of a surrogate pair standing alone decodes as U+FFFD with length 1, so broken
            // text is classified too and the loop still moves on.
            Rune.DecodeFromUtf16(text.AsSpan(i), out var character, out var length);
            original[i] = BidiClasses.Of(character.Value);
            // The index moves before the right side is read, so the second half copies the class
            // of the first: with i at 4, place 5 takes the class from place 4.
            if (length == 2)
                original[++i] = original[i - 1];
            // Without these classes, and with base level 0, every rule would end at level 0:
            // numbers, signs and blanks find only L around them.
            isPlain &= original[i] is not (BidiClass.R or BidiClass.AL or BidiClass.AN) && !IsFormat(original[i]);
        }
        Classes = (BidiClass[])original.Clone();
        PairIsolates();
        // Needs the partners, since letters inside an isolate have no say. Without a deciding
        // letter the level is 0.
        BaseLevel = (byte)(baseLevel ?? FindBaseLevel(0, text.Length, 0));
        // Levels then keep their initial zeros, and Classes stay as they were looked up.
        if (isPlain && BaseLevel == 0)
            return;
        SetExplicitLevels();
        ResolveSequences();
        LevelBlanks();
    }

    /// <summary>
    /// 0 or 1 when found from the text; a level given by the caller is taken as it is.
    /// </summary>
    public byte BaseLevel { get; }

    /// <summary>
    /// One for each 16-bit unit, so a surrogate pair has two entries.
    /// </summary>
    public byte[] Levels { get; }

    /// <summary>What the characters count as in the end: blanks and signs between letters take the direction of these.</summary>
    public BidiClass[] Classes { get; }

    private static bool IsFormat(BidiClass c) =>
        c is BidiClass.LRE or BidiClass.RLE or BidiClass.LRO or BidiClass.RLO or BidiClass.PDF || IsIsolateFormat(c);

    private static bool BeginsIsolate(BidiClass c) => c is BidiClass.LRI or BidiClass.RLI or BidiClass.FSI;

    private static bool IsIsolateFormat(BidiClass c) => BeginsIsolate(c) || c == BidiClass.PDI;

    /// <summary>X9: these take no part in what follows.</summary>
    private static bool IsRemoved(BidiClass c) =>
        c is BidiClass.LRE or BidiClass.RLE or BidiClass.LRO or BidiClass.RLO or BidiClass.PDF or BidiClass.BN;

    /// <summary>
    /// Asked only after the weak rules, which have by then turned leftover separators and signs
    /// into ON.
    /// </summary>
    private static bool IsNeutral(BidiClass c) => c is BidiClass.B or BidiClass.S or BidiClass.WS or BidiClass.ON || IsIsolateFormat(c);

    private static BidiClass Direction(int level) => level % 2 == 0 ? BidiClass.L : BidiClass.R;

    /// <summary>L or R as neutral characters beside it see it; ON for anything else.</summary>
    private static BidiClass Strong(BidiClass c) => c switch
    {
        BidiClass.L => BidiClass.L,
        BidiClass.R or BidiClass.EN or BidiClass.AN => BidiClass.R,
        _ => BidiClass.ON,
    };

    /// <summary>BD9.</summary>
    private void PairIsolates()
    {
        // 0 is a valid place, so -1 has to stand for none.
        Array.Fill(partners, -1);
        var open = new Stack<int>();
        for (var i = 0; i < original.Length; i++)
        {
            // An end belongs to the latest isolate still open. With LRI at 0, RLI at 2 and a
            // single PDI at 4, 2 and 4 are partners and 0 keeps -1.
            if (BeginsIsolate(original[i]))
                open.Push(i);
            else if (original[i] == BidiClass.PDI && open.TryPop(out var begin))
                (partners[i], partners[begin]) = (begin, i);
        }
    }

    /// <summary>P2, P3.</summary>
    private int FindBaseLevel(int from, int to, int otherwise)
    {
        for (var i = from; i < to; i++)
        {
            if (original[i] is BidiClass.L)
                return 0;
            if (original[i] is BidiClass.R or BidiClass.AL)
                return 1;
            // Jumps to the end of the isolate, and the loop then steps past it. An isolate that is
            // never closed hides all the rest.
            if (BeginsIsolate(original[i]))
                i = partners[i] < 0 ? to : partners[i];
        }
        return otherwise;
    }

    /// <summary>X1 to X8.</summary>
    private void SetExplicitLevels()
    {
        // The lowest entry stands for the paragraph and is never popped. ON as override means that
        // there is none.
        var open = new Stack<(byte Level, BidiClass Override, bool Isolate)>();
        open.Push((BaseLevel, BidiClass.ON, false));
        // Openings beyond the limit are only counted, so that their ends can be matched without
        // popping an entry that belongs to another. The third number counts the isolates on the
        // stack.
        int lostIsolates = 0, lostEmbeddings = 0, isolates = 0;
        for (var i = 0; i < text.Length; i++)
        {
            var kind = original[i];
            if (kind == BidiClass.PDI)
            {
                // This end belongs to an isolate that was never pushed; popping would close an
                // outer one instead.
                if (lostIsolates > 0)
                {
                    lostIsolates--;
                }
                else if (isolates > 0)
                {
                    // Embeddings that are still open inside an isolate, lost or pushed, end
                    // together with it.
                    lostEmbeddings = 0;
                    // Stops after taking off the isolate's own entry. One is sure to be there,
                    // since isolates is above 0.
                    while (!open.Pop().Isolate)
                    {
                    }
                    isolates--;
                }
            }
            // Read after a PDI has popped and before an opening pushes, so both ends of an isolate
            // get the level of the text around it.
            var (level, forced, _) = open.Peek();
            Levels[i] = level;
            if (forced != BidiClass.ON && !IsRemoved(kind))
                Classes[i] = forced;
            if (kind == BidiClass.PDF)
            {
                // Within a lost isolate embeddings are not counted either, so there is nothing for
                // this one to close.
                if (lostIsolates > 0)
                    continue;
                if (lostEmbeddings > 0)
                    lostEmbeddings--;
                else if (!open.Peek().Isolate && open.Count > 1)
                    open.Pop();
                continue;
            }
            // Only characters that open an embedding, an override or an isolate go on from here.
            if (!IsFormat(kind) || kind == BidiClass.PDI)
                continue;
            // An FSI picks its direction from the first letter of its own content, up to its
            // partner or the end of the text.
            var toLeft = kind is BidiClass.RLE or BidiClass.RLO or BidiClass.RLI
                || (kind == BidiClass.FSI && FindBaseLevel(i + 1, partners[i] < 0 ? text.Length : partners[i], 0) == 1);
            // The next higher odd or even level: from 0, leftward gives 1 and rightward 2; from 1,
            // leftward gives 3 and rightward 2.
            var next = toLeft ? (level + 1) | 1 : (level + 2) & ~1;
            // Once something is lost, whatever opens inside it is lost too, even if it would fit:
            // at level 124 an LRE needs 126 and is lost, and an RLE after it is refused although
            // 125 is allowed.
            if (next <= MostLevels && lostIsolates == 0 && lostEmbeddings == 0)
            {
                var isolate = BeginsIsolate(kind);
                isolates += isolate ? 1 : 0;
                open.Push(((byte)next, kind switch { BidiClass.LRO => BidiClass.L, BidiClass.RLO => BidiClass.R, _ => BidiClass.ON }, isolate));
            }
            else if (BeginsIsolate(kind))
            {
                lostIsolates++;
            }
            else if (lostIsolates == 0)
            {
                lostEmbeddings++;
            }
        }
    }

    /// <summary>X10: stretches of one level, those before and after an isolate taken together.</summary>
    private void ResolveSequences()
    {
        // Places in the text without the removed characters, so that neighbours in this list are
        // neighbours for all the rules that follow.
        var places = new List<int>(text.Length);
        for (var i = 0; i < text.Length; i++)
        {
            if (!IsRemoved(original[i]))
                places.Add(i);
        }
        // From and To are indexes into places, not into the text, and To is exclusive.
        var runs = new List<(int From, int To)>();
        for (int from = 0, to; from < places.Count; from = to)
        {
            for (to = from + 1; to < places.Count && Levels[places[to]] == Levels[places[from]];)
                to++;
            runs.Add((from, to));
        }
        // Finds a run by the text place of its first character, to get from an isolate's beginning
        // to the run that starts with its end.
        var runAt = new Dictionary<int, int>();
        var continued = new HashSet<int>();
        for (var i = 0; i < runs.Count; i++)
        {
            runAt[places[runs[i].From]] = i;
            var last = places[runs[i].To - 1];
            if (BeginsIsolate(original[last]) && partners[last] >= 0)
                continued.Add(partners[last]);
        }
        // Resolving one sequence changes levels that the next one still needs as they were.
        var given = (byte[])Levels.Clone();
        var sequence = new List<int>();
        for (var i = 0; i < runs.Count; i++)
        {
            // This run begins with the end of an isolate and was already taken in with the
            // sequence that holds its beginning.
            if (continued.Contains(places[runs[i].From]))
                continue;
            sequence.Clear();
            var end = 0;
            for (var run = i; ;)
            {
                // In "a RLI b PDI c" the runs are "a RLI", "b" and "PDI c"; the first and third
                // form one sequence and "b" another, so the isolate's content does not affect the
                // text around it.
                sequence.AddRange(places[runs[run].From..runs[run].To]);
                end = runs[run].To;
                var last = sequence[^1];
                if (!BeginsIsolate(original[last]) || partners[last] < 0 || !runAt.TryGetValue(partners[last], out run))
                    break;
            }
            var level = given[sequence[0]];
            // The borders of a sequence act as letters, in the direction of the higher level on
            // either side. A run of level 0 followed by one of level 1 thus has R behind it.
            var levelBefore = runs[i].From == 0 ? BaseLevel : given[places[runs[i].From - 1]];
            // When an isolate is left open at the end, the base level counts instead of the level
            // of its content.
            var levelAfter = end == places.Count || BeginsIsolate(original[sequence[^1]]) ? BaseLevel : given[places[end]];
            Resolve([.. sequence], level, Direction(Math.Max(level, levelBefore)), Direction(Math.Max(level, levelAfter)));
        }
    }

    private void Resolve(int[] sequence, byte level, BidiClass before, BidiClass after)
    {
        // A compact copy lets the rules look at direct neighbours, although the places may lie far
        // apart in the text.
        var classes = Array.ConvertAll(sequence, i => Classes[i]);
        ResolveWeak(classes, before);
        ResolveBrackets(sequence, classes, level, before);
        ResolveNeutral(classes, level, before, after);
        for (var i = 0; i < sequence.Length; i++)
        {
            // By now only L, R, EN and AN are left. At level 0, R goes to 1 and numbers to 2; at
            // level 1, R stays and both L and numbers go to 2.
            Classes[sequence[i]] = classes[i];
            // I1, I2
            Levels[sequence[i]] += (byte)(level % 2 == 1 ? classes[i] == BidiClass.R ? 0 : 1 : classes[i] switch
            {
                BidiClass.L => 0,
                BidiClass.R => 1,
                _ => 2,
            });
        }
    }

    /// <summary>W1 to W7: marks, numbers and what stands around numbers.</summary>
    private static void ResolveWeak(BidiClass[] classes, BidiClass before)
    {
        var previous = before;
        var letter = before;
        for (var i = 0; i < classes.Length; i++)
        {
            // W1: a mark takes the class of what stands before it, or of the border at the very
            // start, but turns neutral after an isolate character.
            if (classes[i] == BidiClass.NSM)
                classes[i] = IsIsolateFormat(previous) ? BidiClass.ON : previous;
            // Kept before W2 changes the number, yet a mark after it ends the same: in AL EN NSM
            // the mark becomes EN and then, by its own pass through W2, AN.
            previous = classes[i];
            if (classes[i] is BidiClass.L or BidiClass.R or BidiClass.AL)
                letter = classes[i];
            else if (classes[i] == BidiClass.EN && letter == BidiClass.AL)
                classes[i] = BidiClass.AN;
        }
        for (var i = 0; i < classes.Length; i++)
        {
            // W3 has to wait for this second pass, because W2 still tells AL from R.
            if (classes[i] == BidiClass.AL)
                classes[i] = BidiClass.R;
            // W4 is for a single separator between two numbers of one kind; two separators in a
            // row fail this test.
            if (i == 0 || i + 1 == classes.Length || classes[i - 1] != classes[i + 1])
                continue;
            // The plus in "1+2" joins the number. Between Arabic numbers only a CS does so, not a
            // plus.
            if (classes[i - 1] == BidiClass.EN ? classes[i] is BidiClass.ES or BidiClass.CS : classes[i - 1] == BidiClass.AN && classes[i] == BidiClass.CS)
                classes[i] = classes[i - 1];
        }
        letter = before;
        for (int i = 0, end; i < classes.Length; i = end)
        {
            end = i + 1;
            if (classes[i] == BidiClass.ET)
            {
                while (end < classes.Length && classes[end] == BidiClass.ET)
                    end++;
                // W5: a number on either side is enough for the whole row of signs. In "$10" the
                // sign becomes EN; in "$ 10" the blank parts them and it becomes ON.
                var byNumber = (i > 0 && classes[i - 1] == BidiClass.EN) || (end < classes.Length && classes[end] == BidiClass.EN);
                classes.AsSpan(i..end).Fill(byNumber ? BidiClass.EN : BidiClass.ON);
            }
            else if (classes[i] is BidiClass.ES or BidiClass.CS)
            {
                classes[i] = BidiClass.ON;
            }
        }
        // W7 runs last so that signs which W5 joined to a number follow it: in "a 10%" the digits
        // and the percent sign all become L.
        for (var i = 0; i < classes.Length; i++)
        {
            if (classes[i] is BidiClass.L or BidiClass.R)
                letter = classes[i];
            else if (classes[i] == BidiClass.EN && letter == BidiClass.L)
                classes[i] = BidiClass.L;
        }
    }

    /// <summary>N0: both brackets of a pair run the same way.</summary>
    private void ResolveBrackets(int[] sequence, BidiClass[] classes, byte level, BidiClass before)
    {
        var inner = Direction(level);
        foreach (var (opening, closing) in FindBrackets(sequence, classes))
        {
            var found = BidiClass.ON;
            // Stops early once the direction of the level turns up, since that settles the pair
            // whatever else is inside.
            for (var i = opening + 1; i < closing && found != inner; i++)
            {
                if (Strong(classes[i]) != BidiClass.ON)
                    found = Strong(classes[i]);
            }
            // No letter or number inside: the brackets stay neutral, and ResolveNeutral decides.
            if (found == BidiClass.ON)
                continue;
            if (found != inner)
            {
                // Only the opposite direction is inside, so the nearest letter or number before
                // the pair decides, or the border if there is none.
                var context = before;
                for (var i = opening - 1; i >= 0; i--)
                {
                    if (Strong(classes[i]) == BidiClass.ON)
                        continue;
                    context = Strong(classes[i]);
                    break;
                }
                // At level 1, "(abc)" after a Hebrew word runs to the left with the level, but
                // after a Latin word it takes L like its content.
                found = context == found ? found : inner;
            }
            foreach (var bracket in (int[])[opening, closing])
            {
                classes[bracket] = found;
                // W1 made these marks neutral like their bracket, so they must follow it now. Only
                // the original classes still show them as marks.
                for (var i = bracket + 1; i < sequence.Length && original[sequence[i]] == BidiClass.NSM; i++)
                    classes[i] = found;
            }
        }
    }

    /// <summary>BD16, in the order of the opening brackets.</summary>
    private List<(int Opening, int Closing)> FindBrackets(int[] sequence, BidiClass[] classes)
    {
        var pairs = new List<(int, int)>();
        var open = new List<(char Closing, int Place)>();
        for (var i = 0; i < sequence.Length; i++)
        {
            // A bracket under an override is already L or R and takes no part in pairing.
            if (classes[i] != BidiClass.ON)
                continue;
            // U+2329 and U+232A are the same signs as U+3008 and U+3009.
            var character = text[sequence[i]] switch { '\u2329' => '\u3008', '\u232A' => '\u3009', var c => c };
            var side = BidiClasses.BracketSide(character);
            if (side > 0)
            {
                if (open.Count == MostBrackets)
                    return [];
                // Remembers the closing sign to wait for. Places here are indexes into the
                // sequence, not into the text.
                open.Add((BidiClasses.MirrorOf(character), i));
            }
            else if (side < 0 && open.FindLastIndex(o => o.Closing == character) is >= 0 and var match)
            {
                pairs.Add((open[match].Place, i));
                // Also drops openings inside the pair that were never closed: in "([)]" the round
                // brackets pair up and the square ones stay single.
                open.RemoveRange(match, open.Count - match);
            }
        }
        // Pairs are found in the order of their closings: "(a[b])" yields (2, 4) before (0, 5).
        // Sorted, the outer pair is resolved first, and the inner one can then see its result as
        // context.
        pairs.Sort();
        return pairs;
    }

    /// <summary>N1, N2: what has no direction of its own takes that of both its sides, else that of the stretch.</summary>
    private static void ResolveNeutral(BidiClass[] classes, byte level, BidiClass before, BidiClass after)
    {
        for (int i = 0, end; i < classes.Length; i = end)
        {
            end = i + 1;
            if (!IsNeutral(classes[i]))
                continue;
            while (end < classes.Length && IsNeutral(classes[end]))
                end++;
            // Numbers count as R here, so a blank between a Hebrew word and a number becomes R,
            // even at level 0.
            var left = i == 0 ? before : Strong(classes[i - 1]);
            var right = end == classes.Length ? after : Strong(classes[end]);
            classes.AsSpan(i..end).Fill(left == right ? left : Direction(level));
        }
    }

    /// <summary>L1: blanks at the end of the line and before a tab stay where the paragraph ends. Removed characters go with their neighbour.</summary>
    private void LevelBlanks()
    {
        // Runs from the back, starting true since the end of the text counts like a separator.
        // Isolate and removed characters among the blanks do not break the row.
        var hangs = true;
        for (var i = text.Length - 1; i >= 0; i--)
        {
            if (original[i] is BidiClass.S or BidiClass.B)
                hangs = true;
            else if (original[i] != BidiClass.WS && !IsIsolateFormat(original[i]) && !IsRemoved(original[i]))
                hangs = false;
            if (hangs)
                Levels[i] = BaseLevel;
        }
        // Goes forward after all other levels are final, so several removed characters in a row
        // all take the level of the last kept one before them.
        for (var i = 0; i < text.Length; i++)
        {
            if (IsRemoved(original[i]))
                Levels[i] = i == 0 ? BaseLevel : Levels[i - 1];
        }
    }
}
