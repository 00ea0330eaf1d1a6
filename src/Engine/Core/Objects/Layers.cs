/*
 * Translates between layer names and numbers through one table, and builds bit masks from names by
 * looking up each with Of.
 */
using System;

namespace Brimhold.Engine;

/// <summary>The 32 layers of scene objects and their names.</summary>
public static class Layers
{
    public const int Default = 0, TransparentFX = 1, IgnoreRaycast = 2, Water = 4, UI = 5, UI3D = 6, Player = 7, Building = 8,
        Mountain = 9, Tree = 10, Map = 11, PhysicLayer = 12, UnPostProcessLayer = 13, ClickEffectUI = 14, UIFog = 15;

    /// <summary>
    /// The index is the layer's number, so the order must match the constants; the fourth entry
    /// holds the place of 3, which has no constant.
    /// </summary>
    private static readonly string[] names =
    [
        nameof(Default), nameof(TransparentFX), nameof(IgnoreRaycast), "", nameof(Water), nameof(UI), nameof(UI3D), nameof(Player),
        nameof(Building), nameof(Mountain), nameof(Tree), nameof(Map), nameof(PhysicLayer), nameof(UnPostProcessLayer),
        nameof(ClickEffectUI), nameof(UIFog),
    ];

    /// <returns>-1 for an unknown name.</returns>
    public static int Of(string name) => string.IsNullOrEmpty(name) ? -1 : Array.IndexOf(names, name);

    /// <summary>
    /// The cast turns a negative number into a huge one, so a single comparison rejects both ends.
    /// </summary>
    public static string NameOf(int layer) => (uint)layer < names.Length ? names[layer] : "";

    /// <summary>The bits of the named layers; unknown names count as none.</summary>
    public static int Mask(params string[] names)
    {
        var mask = 0;
        foreach (var name in names)
        {
            var layer = Of(name);
            // Mask("Water", "UI") sets bits 4 and 5, which gives 48.
            if (layer >= 0)
                mask |= 1 << layer;
        }
        return mask;
    }
}
