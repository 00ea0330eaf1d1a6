using System;
using Brimhold.Engine;
using Quarn.Base;

namespace Brimhold.Toolkit.Ui;

/// <summary>A name in the cache of pictures, and how many hold it.</summary>
public abstract class PictureItem : IClear
{
    public int retain;
    public bool bLoading;

    public virtual void Clear()
    {
        retain = 0;
        bLoading = false;
    }
}

/// <inheritdoc/>
public abstract class PictureItem<T> : PictureItem where T : EngineObject
{
    public T? picture;

    /// <summary>Those who wait for the picture.</summary>
    public Action<string, T?>? onLoadingCallback;

    /// <summary>Gives the picture, or null, to all who wait. One that fails keeps nobody else waiting.</summary>
    public void Answer(string name)
    {
        var waiting = onLoadingCallback;
        onLoadingCallback = null;
        var answer = picture;
        foreach (var callback in Delegate.EnumerateInvocationList(waiting))
        {
            try
            {
                callback(name, answer);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"handing over the picture \"{name}\"");
            }
        }
    }

    /// <summary>Those who still wait learn that nothing comes any more, by an empty name.</summary>
    public override void Clear()
    {
        base.Clear();
        picture = null;
        Answer("");
    }
}

public class SpriteItem : PictureItem<Sprite>;

public class TextureItem : PictureItem<Texture2D>;
