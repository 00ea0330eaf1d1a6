/*
 * Describes an item of the shop and turns its price text into a table by currency code, which
 * ParsePrice fills and GetCurrenCyPrice reads.
 */
using System;
using System.Collections.Generic;
using System.Globalization;

namespace Plateform;

/// <summary>
/// The names serve as keys of PriceDict, so they must be spelled exactly as in the price text.
/// </summary>
public enum GameCurrency
{
    USD = 0,
    CAD = 1,
    TWD = 2,
    EUR = 3,
    RUB = 4,
    THB = 5,
    TRY = 6,
    KRW = 7,
    VND = 8,
    BRL = 9,
    IRR = 10,
    IDR = 11,
    JPY = 12,
}

/// <summary>An item of the shop, with its price in each currency.</summary>
[Serializable]
public class GameItemInfo
{
    public int pc_id;
    public string pc_name = "";
    public int pc_point;
    public int pc_type;
    public int pc_flag;
    public string pc_credit_rate = "";
    public string pcc_price_usd = "";
    public string pcc_price_cfg = "";
    public int pc_free_point;
    public float pcc_memo;
    public int pc_category;
    public string pc_icon = "";
    public int pc_nameid;
    public string localprice = "";
    public string localpricecode = "";
    public string pc_selected = "0";
    public string thirdpartyid = "";
    public int firstBonus;

    public Dictionary<string, float> PriceDict { get; } = [];

    /// <param name="text">Such as <c>USD:0.99|EUR:1.09</c>. The first price of a currency counts.</param>
    public void ParsePrice(string? text)
    {
        foreach (var part in (text ?? "").Split('|'))
        {
            var colon = part.IndexOf(':');
            // A part without a code before the colon is skipped, and an unreadable price counts as
            // 0: "USD:0.99|EUR:x|:5" gives USD 0.99 and EUR 0.
            if (colon > 0)
                PriceDict.TryAdd(part[..colon], float.TryParse(part.AsSpan(colon + 1), CultureInfo.InvariantCulture, out var price) ? price : 0);
        }
    }

    /// <summary>
    /// Gives 0 when the item has no price in that currency.
    /// </summary>
    public float GetCurrenCyPrice(GameCurrency currency) => PriceDict.GetValueOrDefault(currency.ToString());
}
