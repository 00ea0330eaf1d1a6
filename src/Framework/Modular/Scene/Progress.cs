using System;
using Quarn.Base;

namespace Quarn.Modular.Scene;

public interface IProgress : IClear
{
    bool Done { get; }

    /// <summary>At most 100.</summary>
    int Percentage { get; }
}

public interface ITick
{
    void Tick(int param);
}

/// <summary>One part of a longer progress, with its weight in it.</summary>
public interface IProgressor
{
    int Weight { get; }
    IProgress Progress { get; }
    int Identify { get; }
}

/// <summary>A progress that its subclass moves on.</summary>
public abstract class Progress : IProgress, ITick
{
    private int percentage;

    public bool Done => percentage > 99;

    public int Percentage
    {
        get => Math.Min(percentage, 100);
        protected set => percentage = value;
    }

    public abstract void Tick(int param);

    public virtual void Clear() => percentage = 0;
}

public class SceneProgressor(IProgress progress, int weight, int identify) : IProgressor
{
    public IProgress Progress { get; protected set; } = progress;
    public int Weight { get; protected set; } = weight;
    public int Identify { get; protected set; } = identify;
}
