/*
 * Turns Arabic from reading order into the order in which a plain label draws it, with each letter
 * in its joined shape. ArabicFixer gives each line a new ArabicShaper, whose constructor takes out
 * the vowel marks and puts the letters into isolated forms. Its Fix then picks shapes by the
 * neighbours, puts the marks back if wanted, and lets Order turn the line round. Until the marks
 * return, letters, source and the result share their indices, so a letter that falls away leaves a
 * Hole. Fix changes source, so a shaper serves for one call.
 */
using System;
using System.Collections.Generic;
using System.Text;
using Brimhold.Engine;

namespace ORN.Base.Foundation.Helper;

/// <summary>
/// Puts Arabic texts into visual order for labels that can't do so themselves, with joined letters. A text that has been fixed must
/// not be fixed again: that turns it back.
/// </summary>
public static class ArabicFixer
{
    /// <param name="showTashkeel">Keeps the marks for short vowels.</param>
    /// <param name="useHinduNumbers">Writes ٣ for 3.</param>
    public static string Fix(string str, bool showTashkeel, bool useHinduNumbers)
    {
        var lines = str.Replace("\n", Environment.NewLine).Split(Environment.NewLine);
        // Lines are turned round one by one; the whole text at once would put its last line first.
        return string.Join(Environment.NewLine, Array.ConvertAll(lines, line => new ArabicShaper(line, showTashkeel, useHinduNumbers).Fix()));
    }
}

/// <summary>One line. Shapes are told by the character's neighbours alone, unlike in the labels that know the language's rules.</summary>
internal sealed class ArabicShaper
{
    private const char Hole = '\uFFFF', Hamza = '\uFE80', Lam = '\uFEDD', Shadda = '\u0651';

    /// <summary>Letters that don't reach out to the one after them, alone as they stand.</summary>
    private const string NonJoiningLeft = "\uFE80\uFE81\uFE83\uFE85\uFE87\uFE8D\uFEA9\uFEAB\uFEAD\uFEAF\uFB8A\uFEED";
    /// <summary>
    /// Isolated forms outside U+FE70 to U+FEFF that IsIgnored must let through, or these letters
    /// would stay unshaped.
    /// </summary>
    private const string Persian = "\uFB56\uFB7A\uFB8A\uFB92\uFB8E\uFBFC";
    /// <summary>
    /// The order matters: a vowel's index here, added to U+FC60, gives its sign together with a
    /// shadda.
    /// </summary>
    private const string VowelMarks = "\u064E\u064F\u0650";
    /// <summary>
    /// Partners share an index, by which Order swaps them: in a line turned round, an opening
    /// bracket has to become a closing one.
    /// </summary>
    private const string Opening = "(<[", Closing = ")>]";

    private static readonly Dictionary<char, char> alone = MakeTable();

    /// <summary>
    /// Place is the mark's index in the line as it came, with marks counted; places rise through
    /// the list.
    /// </summary>
    private readonly List<(char Mark, int Place)> marks = [];
    private readonly bool showTashkeel, useHinduNumbers;
    private readonly string letters;
    private readonly char[] source;

    public ArabicShaper(string line, bool showTashkeel, bool useHinduNumbers)
    {
        (this.showTashkeel, this.useHinduNumbers) = (showTashkeel, useHinduNumbers);
        letters = RemoveMarks(line);
        source = letters.ToCharArray();
        for (var i = 0; i < source.Length; i++)
            source[i] = alone.GetValueOrDefault(source[i], source[i]);
    }

    public string Fix()
    {
        var result = letters.ToCharArray();
        for (var i = 0; i < source.Length; i++)
        {
            var reached = i;
            if (i + 1 < source.Length && source[i] == Lam && LamWith(source[i + 1]) is var together and not '\0')
            {
                // The base is chosen to suit the offsets below: lam with U+FE8D gives U+FEF9,
                // which +2 turns into U+FEFB at the start of a group and +3 into U+FEFC after a
                // joining letter.
                source[i] = together;
                // Only the result loses the alef. In source it stays as a letter that doesn't join
                // onward, so the one after it starts anew.
                result[reached = i + 1] = Hole;
            }
            if (!IsIgnored(source[i]))
            {
                // Forms lie in a row: isolated, final +1, initial +2, medial +3. Three behs
                // (U+FE8F) become U+FE91, U+FE92, U+FE90. IsMiddle must be asked first, because
                // IsFinishing doesn't look at the next character and would claim middle letters
                // too. A letter that fits none keeps its plain code.
                if (IsMiddle(i))
                    result[i] = (char)(source[i] + 3);
                else if (IsFinishing(i))
                    result[i] = (char)(source[i] + 1);
                else if (IsLeading(i))
                    result[i] = (char)(source[i] + 2);
            }
            if (useHinduNumbers && char.IsAsciiDigit(source[reached]))
                result[reached] = (char)(source[reached] - '0' + '\u0660');
            i = reached;
        }
        return Order(showTashkeel ? PutMarksBack(result) : result);
    }

    /// <summary>
    /// The offsets in Fix count from these entries, so ToVisual has to give the isolated form of a
    /// lone letter. U+063B to U+0640 get no entry: the tatweel U+0640 is not shaped, though its
    /// neighbours join to it. U+0649 must be set after the loop, which writes an entry for it as
    /// well.
    /// </summary>
    private static Dictionary<char, char> MakeTable()
    {
        var table = new Dictionary<char, char>();
        for (var letter = '\u0621'; letter <= '\u064A'; letter++)
        {
            if (letter is <= '\u063A' or >= '\u0641')
                table[letter] = BidiText.ToVisual(letter.ToString())[0];
        }
        foreach (var letter in "\u067E\u0686\u0698\u06AF\u06A9\u06CC")
            table[letter] = BidiText.ToVisual(letter.ToString())[0];
        // Drawn like the Persian yeh, which has all four shapes.
        table['\u0649'] = '\uFBFC';
        return table;
    }

    /// <returns>what lies two before the sign for both letters alone, and three before the one that joins</returns>
    private static char LamWith(char alef) => alef switch
    {
        '\uFE81' => '\uFEF3',
        '\uFE83' => '\uFEF5',
        '\uFE87' => '\uFEF7',
        '\uFE8D' => '\uFEF9',
        _ => '\0',
    };

    private static bool IsNumber(char c) => char.IsNumber(c);
    private static bool IsSign(char c) => char.IsPunctuation(c) || char.IsSymbol(c);
    /// <summary>
    /// True for any letter with case, so for Greek and Cyrillic too.
    /// </summary>
    private static bool IsLatin(char c) => char.IsLower(c) || char.IsUpper(c);

    private static bool IsIgnored(char c) =>
        IsSign(c) || IsNumber(c) || IsLatin(c) || c == '\u061B' || !(c is >= '\uFE70' and <= '\uFEFF' || Persian.Contains(c));

    /// <summary>
    /// Covers plain letters, marks and shaped forms, since Order meets them all.
    /// </summary>
    private static bool IsArabic(char c) => c is (>= '\u0600' and <= '\u06FF') or (>= '\u0750' and <= '\u077F') or (>= '\u0870' and <= '\u08FF')
        or (>= '\uFB50' and <= '\uFDFF') or (>= '\uFE70' and <= '\uFEFF');

    private string RemoveMarks(string line)
    {
        var rest = new StringBuilder(line.Length);
        for (var i = 0; i < line.Length; i++)
        {
            var c = line[i];
            if (c is < '\u064B' or > '\u0653')
            {
                if (c is < '\uFC60' or > '\uFC62')
                    rest.Append(c);
                continue;
            }
            // A shadda and a vowel on one letter have a sign for both.
            (var before, var place) = marks.Count > 0 ? marks[^1] : default;
            var isBeside = marks.Count > 0 && place == i - 1;
            var vowel = c == Shadda ? before : before == Shadda ? c : '\0';
            // A shadda at 1 and U+064E at 2 become one entry, U+FC60 at place 1; the vowel may
            // also come first.
            if (isBeside && VowelMarks.IndexOf(vowel) is >= 0 and var which)
                marks[^1] = ((char)('\uFC60' + which), place);
            else
                marks.Add((c, i));
        }
        return rest.ToString();
    }

    private char[] PutMarksBack(char[] result)
    {
        var whole = new List<char>(result.Length + marks.Count);
        foreach (var c in result)
        {
            whole.Add(c);
            foreach ((var mark, var place) in marks)
            {
                // The count is the index that the next character will get. It grows with each mark
                // put in, so marks at 1 and 2 both follow the first letter.
                if (place == whole.Count)
                    whole.Add(mark);
            }
        }
        return [.. whole];
    }

    private bool IsMiddle(int i)
    {
        // Letters that don't join onward have no medial form: +3 on the alef U+FE8D would give
        // U+FE90, a beh.
        if (i == 0 || i + 1 >= source.Length || NonJoiningLeft.Contains(source[i]))
            return false;
        (var before, var after) = (source[i - 1], source[i + 1]);
        return !NonJoiningLeft.Contains(before) && !char.IsPunctuation(before) && before is not (' ' or '<' or '>' or '*')
            && after is not ('\r' or ' ' or Hamza) && !IsNumber(after) && !IsSign(after);
    }

    /// <summary>
    /// The hamza has one form only; +1 would make it U+FE81, an alef.
    /// </summary>
    private bool IsFinishing(int i) =>
        i > 0 && !NonJoiningLeft.Contains(source[i - 1]) && source[i - 1] != ' ' && !IsSign(source[i - 1]) && source[i] is not (' ' or Hamza);

    private bool IsLeading(int i) =>
        (i == 0 || source[i - 1] is ' ' or '*' or 'A' or '<' or '>' || char.IsPunctuation(source[i - 1]) || NonJoiningLeft.Contains(source[i - 1]))
        && source[i] != ' ' && !NonJoiningLeft.Contains(source[i])
        && i + 1 < source.Length && source[i + 1] is not (' ' or '\n' or '\r' or Hamza) && !IsSign(source[i + 1]) && !IsNumber(source[i + 1]) && !IsLatin(source[i + 1]);

    /// <summary>From the end to the beginning, but foreign words and numbers as they are.</summary>
    private static string Order(char[] line)
    {
        var ordered = new StringBuilder(line.Length);
        var foreign = new List<char>();
        bool isNextArabic = false, isPreviousArabic = false;
        for (var i = line.Length - 1; i >= 0; i--)
        {
            var c = line[i];
            if (c is '\0' or Hole)
                continue;
            // Spaces and signs leave the value alone, so a space is judged by the last other
            // character passed and by the one before it in the line. Between foreign words it
            // joins their run, which keeps "ok go" in order.
            if (i + 1 < line.Length && !char.IsWhiteSpace(c) && !IsSign(c))
                isNextArabic = IsArabic(line[i + 1]);
            if (i > 0)
                isPreviousArabic = IsArabic(line[i - 1]);
            int bracket = Closing.IndexOf(c), opening = Opening.IndexOf(c);
            if (IsArabic(c) || (char.IsWhiteSpace(c) && (isNextArabic || isPreviousArabic)))
                Append(c);
            else if (bracket >= 0)
                Append(Opening[bracket]);
            else if (opening >= 0)
                Append(Closing[opening]);
            else
                foreign.Add(c);
        }
        // A line that begins with foreign text still has that run waiting here.
        Flush();
        return ordered.ToString();

        void Append(char c)
        {
            // The waiting run stood after this character in the line, so it comes out first.
            Flush();
            ordered.Append(c);
        }

        void Flush()
        {
            // The run was collected from its end, "12" as 2 and 1; reading it backwards restores
            // it.
            for (var i = foreign.Count - 1; i >= 0; i--)
                ordered.Append(foreign[i]);
            foreign.Clear();
        }
    }
}
