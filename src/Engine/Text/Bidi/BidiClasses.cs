/*
 * Answers three questions about a character: its direction class, its mirror image, and whether it
 * opens or closes a bracket pair. The static constructor unpacks the text tables once, before the
 * first use, into an array for the first 65536 characters, a list of ranges for those above, and a
 * dictionary of mirror images; the methods afterwards only read these. BidiLevels takes its
 * classes and bracket pairs from here. A character that no table lists counts as L and is its own
 * mirror image.
 */
using System;
using System.Collections.Generic;
using System.Globalization;

namespace Brimhold.Engine;

/// <summary>What a character means for the direction of the text around it. The names are those of the Unicode standard.</summary>
public enum BidiClass : byte
{
    /// <summary>
    /// L must stay first: its value is 0, which is what untouched elements of the basic array hold.
    /// The names must match the first word of each line in Ranges, since they are parsed from
    /// there.
    /// </summary>
    L, LRE, LRO, LRI, R, AL, RLE, RLO, RLI, FSI, PDF, PDI, EN, ES, ET, AN, CS, NSM, BN, B, S, WS, ON,
}

/// <summary>Direction classes and mirror images of all characters, from the Unicode character database, version 14.</summary>
internal static class BidiClasses
{
    /// <summary>All ranges but those of class L. Marks belong to the letter before them wherever they lie, so they are not listed.</summary>
    private const string Ranges = """
        R 590-5FF 7C0-7F5 7FA-85F 200F FB1D-FB28 FB2A-FB4F 10800-1091E 10920-10B38 10B40-10CFF 10D40-10E5F 10E7F-10EBF 10F00-10F2F 10F70-10FFF
        R 1E800-1EC6F 1ECC0-1ECFF 1ED50-1EDFF 1EF00-1EFFF
        AL 608 60B 60D 61B-64A 66D-6D5 6E5-6E6 6EE-6EF 6FA-7BF 860-88F 892-8C9 FB50-FD3D FD50-FDCE FDF0-FDFC FE70-FEFE 10D00-10D2F 10D3A-10D3F
        AL 10EC0-10EFF 10F30-10F6F 1EC70-1ECBF 1ED00-1ED4F 1EE00-1EEEF 1EEF2-1EEFF
        EN 30-39 B2-B3 B9 6F0-6F9 2070 2074-2079 2080-2089 2488-249B FF10-FF19 102E1-102FB 1D7CE-1D7FF 1F100-1F10A 1FBF0-1FBF9
        ES 2B 2D 207A-207B 208A-208B 2212 FB29 FE62-FE63 FF0B FF0D
        ET 23-25 A2-A5 B0-B1 58F 609-60A 66A 9F2-9F3 9FB AF1 BF9 E3F 17DB 2030-2034 20A0-20CF 212E 2213 A838-A839 FE5F FE69-FE6A FF03-FF05
        ET FFE0-FFE1 FFE5-FFE6 11FDD-11FE0 1E2FF
        AN 600-605 660-669 66B-66C 6DD 890-891 8E2 10D30-10D39 10E60-10E7E
        CS 2C 2E-2F 3A A0 60C 202F 2044 FE50 FE52 FE55 FF0C FF0E-FF0F FF1A
        BN 0-8 E-1B 7F-84 86-9F AD 180E 200B-200D 2060-2064 206A-206F FDD0-FDEF FEFF FFFE-FFFF 1BCA0-1BCA3 1D173-1D17A 1FFFE-1FFFF 2FFFE-2FFFF
        BN 3FFFE-3FFFF 4FFFE-4FFFF 5FFFE-5FFFF 6FFFE-6FFFF 7FFFE-7FFFF 8FFFE-8FFFF 9FFFE-9FFFF AFFFE-AFFFF BFFFE-BFFFF CFFFE-CFFFF DFFFE-E0FFF
        BN EFFFE-EFFFF FFFFE-FFFFF 10FFFE-10FFFF
        B A D 1C-1E 85 2029
        S 9 B 1F
        WS C 20 1680 2000-200A 2028 205F 3000
        ON 21-22 26-2A 3B-40 5B-60 7B-7E A1 A6-A9 AB-AC AE-AF B4 B6-B8 BB-BF D7 F7 2B9-2BA 2C2-2CF 2D2-2DF 2E5-2ED 2EF-2FF 374-375 37E 384-385 387
        ON 3F6 58A 58D-58E 606-607 60E-60F 6DE 6E9 7F6-7F9 BF3-BF8 BFA C78-C7E F3A-F3D 1390-1399 1400 169B-169C 17F0-17F9 1800-180A 1940 1944-1945
        ON 19DE-19FF 1FBD 1FBF-1FC1 1FCD-1FCF 1FDD-1FDF 1FED-1FEF 1FFD-1FFE 2010-2027 2035-2043 2045-205E 207C-207E 208C-208E 2100-2101 2103-2106
        ON 2108-2109 2114 2116-2118 211E-2123 2125 2127 2129 213A-213B 2140-2144 214A-214D 2150-215F 2189-218B 2190-2211 2214-2335 237B-2394
        ON 2396-2426 2440-244A 2460-2487 24EA-26AB 26AD-27FF 2900-2B73 2B76-2B95 2B97-2BFF 2CE5-2CEA 2CF9-2CFF 2E00-2E5D 2E80-2E99 2E9B-2EF3
        ON 2F00-2FD5 2FF0-2FFB 3001-3004 3008-3020 3030 3036-3037 303D-303F 309B-309C 30A0 30FB 31C0-31E3 321D-321E 3250-325F 327C-327E 32B1-32BF
        ON 32CC-32CF 3377-337A 33DE-33DF 33FF 4DC0-4DFF A490-A4C6 A60D-A60F A673-A67F A700-A721 A788 A828-A82B A874-A877 AB6A-AB6B FD3E-FD4F FDCF
        ON FDFD-FE19 FE30-FE4F FE51 FE54 FE56-FE5E FE60-FE61 FE64-FE66 FE68 FE6B FF01-FF02 FF06-FF0A FF1B-FF20 FF3B-FF40 FF5B-FF65 FFE2-FFE4
        ON FFE8-FFEE FFF9-FFFD 10101 10140-1018C 10190-1019C 101A0 1091F 10B39-10B3F 11052-11065 11660-1166C 11FD5-11FDC 11FE1-11FF1 16FE2
        ON 1D1E9-1D1EA 1D200-1D245 1D300-1D356 1D6DB 1D715 1D74F 1D789 1D7C3 1EEF0-1EEF1 1F000-1F02B 1F030-1F093 1F0A0-1F0AE 1F0B1-1F0BF
        ON 1F0C1-1F0CF 1F0D1-1F0F5 1F10B-1F10F 1F12F 1F16A-1F16F 1F1AD 1F260-1F265 1F300-1F6D7 1F6DD-1F6EC 1F6F0-1F6FC 1F700-1F773 1F780-1F7D8
        ON 1F7E0-1F7EB 1F7F0 1F800-1F80B 1F810-1F847 1F850-1F859 1F860-1F887 1F890-1F8AD 1F8B0-1F8B1 1F900-1FA53 1FA60-1FA6D 1FA70-1FA74
        ON 1FA78-1FA7C 1FA80-1FA86 1FA90-1FAAC 1FAB0-1FABA 1FAC0-1FAC5 1FAD0-1FAD9 1FAE0-1FAE7 1FAF0-1FAF6 1FB00-1FB92 1FB94-1FBCA
        LRE 202A
        LRO 202D
        LRI 2066
        RLE 202B
        RLO 202E
        RLI 2067
        FSI 2068
        PDF 202C
        PDI 2069
        """;

    /// <summary>Opening and closing ones in turn.</summary>
    private const string Brackets =
        "()[]{}༺༻༼༽᚛᚜⁅⁆⁽⁾₍₎⌈⌉⌊⌋〈〉❨❩❪❫❬❭❮❯❰❱❲❳❴❵⟅⟆⟦⟧⟨⟩⟪⟫⟬⟭⟮⟯⦃⦄⦅⦆⦇⦈⦉⦊⦋⦌⦍⦐⦏⦎" +
        "⦑⦒⦓⦔⦕⦖⦗⦘⧘⧙⧚⧛⧼⧽⸢⸣⸤⸥⸦⸧⸨⸩⹕⹖⹗⹘⹙⹚⹛⹜〈〉《》「」『』【】〔〕〖〗〘〙〚〛﹙﹚﹛﹜﹝﹞（）［］｛｝｟｠｢｣";

    /// <summary>
    /// These stand in pairs too, but only for mirroring. BracketSide does not look here, so '&lt;'
    /// and '&gt;' never count as brackets that must run the same way.
    /// </summary>
    private const string OtherMirrors =
        "<>«»‹›∈∋∉∌∊∍∕⧵∟⯾∠⦣∡⦛∢⦠∤⫮∼∽≃⋍≅≌≒≓≔≕≤≥≦≧≨≩≪≫≮≯≰≱≲≳≴≵≶≷≸≹≺≻≼≽≾≿⊀⊁⊂⊃⊄⊅⊆⊇⊈⊉⊊⊋⊏⊐⊑⊒⊘⦸⊢⊣⊦⫞⊨⫤⊩⫣⊫⫥⊰⊱⊲⊳⊴⊵⊶⊷⊸⟜⋉⋊" +
        "⋋⋌⋐⋑⋖⋗⋘⋙⋚⋛⋜⋝⋞⋟⋠⋡⋢⋣⋤⋥⋦⋧⋨⋩⋪⋫⋬⋭⋰⋱⋲⋺⋳⋻⋴⋼⋶⋽⋷⋾⟃⟄⟈⟉⟋⟍⟕⟖⟝⟞⟢⟣⟤⟥⦤⦥⦨⦩⦪⦫⦬⦭⦮⦯⧀⧁⧄⧅⧏⧐⧑⧒⧔⧕⧨⧩⧸⧹⨫⨬⨭⨮⨴⨵⨼⨽⩤⩥⩹⩺⩻⩼⩽⩾⩿⪀⪁⪂⪃⪄" +
        "⪅⪆⪇⪈⪉⪊⪋⪌⪍⪎⪏⪐⪑⪒⪓⪔⪕⪖⪗⪘⪙⪚⪛⪜⪝⪞⪟⪠⪡⪢⪦⪧⪨⪩⪪⪫⪬⪭⪯⪰⪱⪲⪳⪴⪵⪶⪷⪸⪹⪺⪻⪼⪽⪾⪿⫀⫁⫂⫃⫄⫅⫆⫇⫈⫉⫊⫋⫌⫍⫎⫏⫐⫑⫒⫓⫔⫕⫖⫬⫭⫷⫸⫹⫺⸂⸃⸄⸅⸉⸊⸌⸍⸜⸝⸠⸡﹤﹥＜＞";

    /// <summary>
    /// Indexed by the character itself, so that a lookup below 10000 (hexadecimal) needs no search.
    /// </summary>
    private static readonly BidiClass[] basic = new BidiClass[0x10000];
    /// <summary>
    /// Ranges that start above FFFF, both ends included, searched from the front.
    /// </summary>
    private static readonly List<(int First, int Last, BidiClass Class)> beyond = [];
    /// <summary>
    /// Holds both directions of each pair, so one lookup serves either sign.
    /// </summary>
    private static readonly Dictionary<char, char> mirrors = [];

    static BidiClasses()
    {
        foreach (var line in Ranges.Split('\n'))
        {
            // Trim also takes off a carriage return, should the lines end with one. The first word
            // is the class, the others its ranges.
            var words = line.Trim().Split(' ');
            for (var i = 1; i < words.Length; i++)
                Add(words[i], Enum.Parse<BidiClass>(words[0]));
        }
        foreach (var pairs in (string[])[Brackets, OtherMirrors])
        {
            // Steps by two, so both strings need an even number of 16-bit units. One sign missing
            // would shift all pairs after it.
            for (var i = 0; i < pairs.Length; i += 2)
            {
                mirrors[pairs[i]] = pairs[i + 1];
                mirrors[pairs[i + 1]] = pairs[i];
            }
        }
    }

    public static BidiClass Of(int character)
    {
        // Must come before the tables: a mark inside a listed range, such as one among the Hebrew
        // letters, would otherwise get the class of that range.
        if (LineBreaks.IsMark(character))
            return BidiClass.NSM;
        if (character < basic.Length)
            return basic[character];
        foreach (var (first, last, found) in beyond)
        {
            if (character >= first && character <= last)
                return found;
        }
        return BidiClass.L;
    }

    /// <returns>The character itself when it has no mirror image.</returns>
    public static char MirrorOf(char character) => mirrors.GetValueOrDefault(character, character);

    /// <returns>1 for an opening bracket, -1 for a closing one, else 0.</returns>
    public static int BracketSide(char character)
    {
        // Even places open and odd ones close: '(' is at 0 and gives 1, ']' is at 3 and gives -1.
        var place = Brackets.IndexOf(character);
        return place < 0 ? 0 : place % 2 == 0 ? 1 : -1;
    }

    /// <summary>
    /// Ranges should not overlap: in the array a later one overwrites an earlier one, while in the
    /// list the first match wins.
    /// </summary>
    private static void Add(string range, BidiClass of)
    {
        var ends = range.Split('-');
        var first = int.Parse(ends[0], NumberStyles.HexNumber);
        // For a single number, such as "2B", the last part is also the first, so the range is one
        // character long.
        var last = int.Parse(ends[^1], NumberStyles.HexNumber);
        // A range is sorted by its start alone and cut at FFFF if it starts below; none of those
        // listed crosses that border. The 1 is added because the end of a span's range is
        // exclusive.
        if (first < basic.Length)
            basic.AsSpan(first..(Math.Min(last, basic.Length - 1) + 1)).Fill(of);
        else
            beyond.Add((first, last, of));
    }
}
