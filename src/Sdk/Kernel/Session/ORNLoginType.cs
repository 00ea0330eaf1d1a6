using System;
using System.Linq;
using ORN.Foundation.Helpers;

namespace ORN.Core.Components.Session;

/// <summary>How a player logs in. The name is what servers and stored sessions know; two types with the same name are the same.</summary>
public sealed class ORNLoginType(string name, int value) : IEquatable<ORNLoginType>
{
    public static readonly ORNLoginType None = new("none", 0);
    public static readonly ORNLoginType Guest = new("guest", 1);
    public static readonly ORNLoginType GooglePlus = new("googleplus", 2);
    public static readonly ORNLoginType GameCenter = new("applegamecenter", 3);
    public static readonly ORNLoginType Facebook = new("facebook", 4);
    public static readonly ORNLoginType Wechat = new("wechat", 5);
    public static readonly ORNLoginType Amazon = new("amazon", 6);
    public static readonly ORNLoginType VK = new("vk", 7);
    public static readonly ORNLoginType Twitter = new("twitter", 8);
    public static readonly ORNLoginType Line = new("line", 9);
    public static readonly ORNLoginType Instagram = new("instagram", 10);
    public static readonly ORNLoginType ORNAccount = new("ornaccount", 11);
    public static readonly ORNLoginType Apple = new("apple", 12);
    public static readonly ORNLoginType Virtual = new("virtual", 13);
    public static readonly ORNLoginType Huawei = new("huawei", 14);
    public static readonly ORNLoginType Steam = new("steam", 15);
    public static readonly ORNLoginType GooglePGS = new("googlepgs", 16);

    private static readonly ORNLoginType[] preDefined =
    [
        None, Guest, GooglePlus, GameCenter, Facebook, Wechat, Amazon, VK, Twitter, Line, Instagram, ORNAccount, Apple, Virtual, Huawei, Steam, GooglePGS,
    ];

    public string Name { get; } = name;

    public int Value { get; } = value;

    /// <returns><see cref="None"/> for an unknown name</returns>
    public static ORNLoginType GetLoginType(string? name) =>
        // Old records have the publisher's own account under the name that their keys had, too.
        name == LocalStorage.ConversionKey(ORNAccount.Name) ? ORNAccount : preDefined.FirstOrDefault(type => type.Name == name, None);

    public static bool operator ==(ORNLoginType? a, ORNLoginType? b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(ORNLoginType? a, ORNLoginType? b) => !(a == b);

    public bool Equals(ORNLoginType? other) => other is not null && other.Name == Name;
    public override bool Equals(object? obj) => Equals(obj as ORNLoginType);
    public override int GetHashCode() => Name.GetHashCode();
    public override string ToString() => Name;
}

public enum ORNAccountTokenType
{
    IdToken = 0,
    AccessToken = 1,
}

public static class ORNAccountTokenTypeUtils
{
    public static string GetTokenTypeName(ORNAccountTokenType type) => type switch
    {
        ORNAccountTokenType.IdToken => "id_token",
        ORNAccountTokenType.AccessToken => "access_token",
        _ => "",
    };
}
