using System;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;

namespace ORN.Modules.GameActivities.CDKey;

/// <summary>What the publisher says of a gift code.</summary>
public class ORNRedeemedResult
{
    /// <summary>false for a code that isn't, or isn't any longer, good.</summary>
    public bool IsRedeemSuccess { get; private init; }

    /// <summary>The whole answer.</summary>
    public string Raw { get; private init; } = "";
    public string? Message { get; private init; }

    /// <summary>"0" for a good one.</summary>
    public string Code { get; private init; } = "";

    /// <summary>null for a code that wasn't taken.</summary>
    public ORNRedeemedAward? Award { get; private init; }

    /// <exception cref="FormatException">The code was taken, but the answer doesn't say what for; or nobody can tell whether it was.</exception>
    public static ORNRedeemedResult FromJson(string body)
    {
        var answer = ORNJObjectSafe.Parse(body);
        var code = ReadCode(answer);
        return new ORNRedeemedResult
        {
            Raw = body,
            Code = $"{code}",
            IsRedeemSuccess = code == 0,
            Message = answer.GetFiled<string>("error.message", null),
            Award = code != 0 ? null : ORNRedeemedAward.FromJObject(answer.GetFiled<JObject>("data.award", null) ?? throw new FormatException("There is no award")),
        };
    }

    private static int ReadCode(ORNJObjectSafe answer)
    {
        try
        {
            return answer.GetJsonFiled("error.code", 0);
        }
        catch (Exception e) when (e is OverflowException or JsonException or ArgumentException)
        {
            throw new FormatException("The error can't be read", e);
        }
    }
}

/// <summary>What a gift code has brought.</summary>
public class ORNRedeemedAward
{
    public string? Name { get; private init; }

    /// <summary>A picture's address.</summary>
    public string? Image { get; private init; }

    /// <summary>null when the award doesn't name any.</summary>
    public ORNAwardItem[]? Items { get; private init; }

    public static ORNRedeemedAward FromJObject(JObject award) => new()
    {
        Name = award.GetValueSafe<string>("name", null),
        Image = award.GetValueSafe<string>("img", null),
        Items = award["items"] is not JArray items ? null : [.. items.OfType<JObject>().Select(item => new ORNAwardItem
        {
            Name = item.GetValueSafe<string>("name", null),
            Image = item.GetValueSafe<string>("img", null),
            Number = item.GetValueSafe("num", 0),
        })],
    };

    public class ORNAwardItem
    {
        public string? Name { get; init; }
        public string? Image { get; init; }
        public int Number { get; init; }
    }
}
