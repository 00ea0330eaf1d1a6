using System.Collections.Generic;
using Brimhold.Framework.Serialize;

namespace Brimhold.Toolkit.Hud;

/// <summary>The stored form of all small animations that can stand in a text.</summary>
public class UISpriteGifConfig : ISerializable
{
    public List<UIGifXMLList> gifList = [];

    public void Serialize(CSerialize ar) => ar.SerializeStructArray(ref gifList!);
}

/// <summary>One animation, with the room that it takes in a text.</summary>
public class UIGifXMLList : ISerializable
{
    public int ID, Width, Height;
    public List<UIGifXMLFrame> frame = [];

    public void Serialize(CSerialize ar)
    {
        ar.ReadWriteValue(ref ID);
        ar.ReadWriteValue(ref Width);
        ar.ReadWriteValue(ref Height);
        ar.SerializeStructArray(ref frame!);
    }
}

public class UIGifXMLFrame : ISerializable
{
    /// <summary>The name of a sprite, or its number.</summary>
    public string SpriteName = "";

    /// <summary>Seconds until the next frame.</summary>
    public float fNextGapTime;
    public int OffsetX, OffsetY, ScaleWidth, ScaleHeight;

    public void Serialize(CSerialize ar)
    {
        ar.ReadWriteValue(ref SpriteName!);
        ar.ReadWriteValue(ref fNextGapTime);
        ar.ReadWriteValue(ref OffsetX);
        ar.ReadWriteValue(ref OffsetY);
        ar.ReadWriteValue(ref ScaleWidth);
        ar.ReadWriteValue(ref ScaleHeight);
    }
}
