using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Game.Tests.Crowds;
using Brimhold.Game.Tests.Resources;
using Quarn.Modular.Job;

namespace Brimhold.Game.Tests.City;

/// <summary>A small city of cells that are ten units wide, with what lends its people's models and finds their ways.</summary>
internal sealed class CityStage : IDisposable
{
    public const int Columns = 10, Rows = 8;

    private readonly AsyncJobSystem jobs = new();

    public CityStage(int width = 0, int height = 0, Action<BundleStage>? write = null)
    {
        Crowds = new CrowdStage(width, height, files =>
        {
            foreach (var name in new[] { "InnerCityRolePrefab", "npc_gongren", "Elf", "Puff", "BuildRoad", "gpu_model_shadow", "ResCollectionPrefab" })
                files.WriteTemplate("city", name);
            foreach (var name in new[] { "InnerCityGridClip.glsl", "InnerCityGrid_MipMap.png" })
                files.Content.Write("city/" + name, File.ReadAllBytes($"{Checkout.Content}/city/{name}"));
            write?.Invoke(files);
        });
        jobs.Init();
        jobs.Start();
        Crowds.Files.Updates.Add(jobs.Update);
        var cells = new Dictionary<int, int>();
        for (var i = 0; i < Columns * Rows; i++)
            cells.Add(i, 0);
        People.Init(new GameObject("City").Transform, new Dictionary<int, Dictionary<int, int>> { [1] = cells }, Columns, Rows);
        People.InitMapData(cells, 10, Vector3.Zero);
    }

    public CrowdStage Crowds { get; }

    public static NpcAIManager People => NpcAIManager.Instance;

    /// <summary>Whose walks have ended.</summary>
    public List<int> Ended { get; } = [];

    /// <summary>A worker in the middle of a cell, whose model has come.</summary>
    public Transform AddWorker(int id, int column = 0, int row = 0, Action? ended = null)
    {
        GameObject? seen = null;
        People.AddWorker(id, 1, ended ?? (() => Ended.Add(id)), shown => seen = shown, 0, "", false);
        People.SetWorkerOriginalPosition(id, People.TransformGridToPosition(column, row), true);
        Crowds.Files.Until(() => seen is not null);
        return seen!.Transform;
    }

    public void Frame(int count = 1, float delta = Time.FixedStep) => Crowds.Frame(count, delta);

    public void Dispose()
    {
        People.Clear();
        Crowds.Dispose();
        jobs.Dispose();
    }
}
