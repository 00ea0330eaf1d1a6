using System;
using System.Linq;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Brimhold.Realm.Services;

/// <summary>Translates the small talk of a hold between English, Chinese and Thai, phrase by phrase. What it doesn't know stays as it is.</summary>
internal static class Interpreter
{
    private const int Unreadable = 1001;

    private static readonly string[] languages = ["en", "zh", "th"];

    private static readonly string[][] phrases =
    [
        ["good morning", "早上好", "อรุณสวัสดิ์"], ["good evening", "晚上好", "สวัสดีตอนเย็น"], ["good night", "晚安", "ราตรีสวัสดิ์"],
        ["hello", "你好", "สวัสดี"], ["hi", "你好", "สวัสดี"], ["welcome", "欢迎", "ยินดีต้อนรับ"], ["goodbye", "再见", "ลาก่อน"],
        ["thank you", "谢谢", "ขอบคุณ"], ["thanks", "谢谢", "ขอบคุณ"], ["please", "请", "โปรด"], ["sorry", "对不起", "ขอโทษ"],
        ["yes", "是", "ใช่"], ["no", "不", "ไม่"], ["who", "谁", "ใคร"], ["where", "哪里", "ที่ไหน"], ["when", "什么时候", "เมื่อไร"],
        ["I need", "我需要", "ฉันต้องการ"], ["I have", "我有", "ฉันมี"], ["help me", "帮帮我", "ช่วยฉันด้วย"], ["I", "我", "ฉัน"], ["we", "我们", "พวกเรา"],
        ["you", "你", "คุณ"], ["help", "帮助", "ช่วย"], ["come", "来", "มา"], ["go", "去", "ไป"], ["wait", "等等", "รอ"], ["attack", "进攻", "โจมตี"],
        ["defend", "防守", "ป้องกัน"], ["build", "建造", "สร้าง"], ["trade", "交易", "แลกเปลี่ยน"], ["gold", "金币", "ทอง"], ["wood", "木材", "ไม้"],
        ["food", "粮食", "เสบียง"], ["the camp", "营地", "ค่าย"], ["camp", "营地", "ค่าย"], ["the gate", "城门", "ประตูเมือง"], ["gate", "城门", "ประตูเมือง"],
        ["the city", "城市", "เมือง"], ["city", "城市", "เมือง"], ["the hold", "城堡", "ปราสาท"], ["hold", "城堡", "ปราสาท"], ["troop", "部队", "กองทหาร"],
        ["wolves", "狼群", "ฝูงหมาป่า"], ["bandits", "强盗", "โจร"], ["friend", "朋友", "เพื่อน"], ["friends", "朋友们", "เพื่อนๆ"], ["today", "今天", "วันนี้"],
        ["tomorrow", "明天", "พรุ่งนี้"], ["now", "现在", "ตอนนี้"], ["at dawn", "黎明时分", "ตอนรุ่งสาง"], ["together", "一起", "ด้วยกัน"], ["well done", "干得好", "เยี่ยมมาก"],
        ["well fought", "打得好", "สู้ได้ดี"], ["good luck", "祝你好运", "โชคดี"], ["everyone", "大家", "ทุกคน"], ["to the", "去", "ไปที่"],
    ];

    public static ServiceAnswer Translate(ServiceRequest request)
    {
        var target = Array.FindIndex(languages, one => request["target"].StartsWith(one, StringComparison.OrdinalIgnoreCase));
        try
        {
            var texts = JsonNode.Parse(request["texts"])!.AsArray();
            if (texts.All(text => text is JsonObject))
                return ServiceAnswer.Data(texts.SelectMany(text => text!.AsObject()).ToDictionary(text => text.Key, text => Describe(text.Value!.GetValue<string>(), target)));
            return ServiceAnswer.Data(texts.Select(text => Describe(text!.GetValue<string>(), target)).ToArray());
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or NullReferenceException or ArgumentException)
        {
            return ServiceAnswer.Refusal(Unreadable, "There are no texts");
        }
    }

    /// <summary>No text stands for one of which not a word is known, or into a language that isn't.</summary>
    private static object Describe(string text, int target)
    {
        var source = text.Any(sign => sign is >= '\u4E00' and <= '\u9FFF') ? 1 : text.Any(sign => sign is >= '\u0E00' and <= '\u0E7F') ? 2 : 0;
        return new { t = target < 0 ? null : target == source ? text : Translate(text, source, target), l = languages[source] };
    }

    private static string? Translate(string text, int source, int target)
    {
        var result = new StringBuilder();
        var isKnown = false;
        for (var at = 0; at < text.Length;)
        {
            var phrase = phrases.Where(one => IsAt(text, at, one[source], source == 0)).MaxBy(one => one[source].Length);
            if (phrase == null)
            {
                result.Append(text[at++]);
                continue;
            }
            // Only English parts its words.
            if (target == 0 && result.Length > 0 && char.IsLetterOrDigit(result[^1]))
                result.Append(' ');
            if (target != 0 && result.Length > 0 && result[^1] == ' ' && isKnown)
                result.Length--;
            result.Append(phrase[target]);
            at += phrase[source].Length;
            isKnown = true;
        }
        if (!isKnown)
            return null;
        if (target == 0)
            result[0] = char.ToUpperInvariant(result[0]);
        return result.ToString();
    }

    private static bool IsAt(string text, int at, string phrase, bool isWhole) =>
        string.Compare(text, at, phrase, 0, phrase.Length, StringComparison.OrdinalIgnoreCase) == 0
        && (!isWhole || ((at == 0 || !char.IsLetter(text[at - 1])) && (at + phrase.Length == text.Length || !char.IsLetter(text[at + phrase.Length]))));
}
