/*
 * Measures the cost of animating many figures and reading their bones' matrices. Run writes a
 * small model to a temporary folder with WriteModel, loads its clip and its object through the
 * engine, and makes a large and a small crowd of Figure from them. Move advances each animator and
 * then reads the matrices. The crowds are shared by the three comparisons, and the small one must
 * be switched off before the last.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using SharpGLTF.Schema2;
using SharpGLTF.Transforms;
using Numerics = System.Numerics;

namespace Brimhold.Bench;

/// <summary>Figures of 40 bones that each stand elsewhere in their clip.</summary>
public static class AnimationBench
{
    private const int Few = 50, Many = 500, BoneCount = 40;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        try
        {
            using var host = new EngineHost(new HostOptions { Graphics = false, DataFolder = folder });
            WriteModel(Path.Combine(folder, "Figure.glb"));
            var bundle = Assets.OpenLoose(folder);
            var walk = bundle.Load<AnimationClip>("Figure/Walk")!;
            var template = bundle.Load<GameObject>("Figure")!;
            var controller = new AnimatorController("Moves", [new AnimatorLayer { states = [new AnimatorState { name = "Walk", clip = walk }] }]);

            // Figure i starts at its share of the clip: of 500 figures, number 125 begins at 0.25,
            // so no two are in the same pose.
            var figures = Enumerable.Range(0, Many).Select(i => new Figure(template, controller, i / (float)Many)).ToArray();
            var few = Enumerable.Range(0, Few).Select(i => new Figure(template, controller, i / (float)Few)).ToArray();

            Measure.Ratio($"{Many} figures and their bones' matrices, against ten times {Few} figures", () => Move(figures), () =>
            {
                // Ten rounds of 50 figures move 500, as many as the other side, so the two differ
                // only in the size of the crowd.
                for (var i = 0; i < Many / Few; i++)
                    Move(few);
            }, 101);

            var angle = 0f;
            Measure.Ratio("the same, against a plain loop that turns as many bones and reads their matrices", () => Move(figures), () =>
            {
                // The angle grows with each run, so the rotation written is not the one the bones
                // already have.
                var turn = Quaternion.Euler(angle += 0.1f, 0, 0);
                foreach (var figure in figures)
                {
                    foreach (var bone in figure.Bones)
                        bone.LocalRotation = turn;
                    figure.ReadMatrices();
                }
            }, 101);

            // The next comparison runs a whole frame of the host, so the small crowd is made
            // inactive to leave the frame the same 500 figures that Move has.
            foreach (var figure in few)
                figure.Animator.GameObject.SetActive(false);
            Measure.Ratio($"a frame of the loop with {Many} figures, against moving them by hand", () =>
            {
                host.RunFrame(0.01f);
                foreach (var figure in figures)
                    figure.ReadMatrices();
            }, () => Move(figures), 101);
        }
        finally
        {
            // The host is disposed at the end of the try block, before its data folder is deleted
            // here.
            Directory.Delete(folder, true);
        }
    }

    private static void Move(Figure[] figures)
    {
        foreach (var figure in figures)
        {
            figure.Animator.Advance(0.01f);
            figure.ReadMatrices();
        }
    }

    private sealed class Figure
    {
        private float sum;

        public Figure(GameObject template, AnimatorController controller, float start)
        {
            Animator = EngineObject.Copy(template).AddComponent<Animator>();
            Animator.Controller = controller;
            Animator.Play("Walk", 0, start);
            Bones = Animator.GetComponentsInChildren<Transform>()[1..];
        }

        public Animator Animator { get; }

        public Transform[] Bones { get; }

        /// <summary>As a skin does in every frame.</summary>
        public void ReadMatrices()
        {
            foreach (var bone in Bones)
                sum += bone.LocalToWorld.m03;
        }
    }

    private static void WriteModel(string path)
    {
        var model = ModelRoot.CreateModel();
        var walk = model.CreateAnimation("Walk");
        walk.Extras = new System.Text.Json.Nodes.JsonObject { ["loop"] = true };
        var hips = model.UseScene("Scene").CreateNode("Hips");
        walk.CreateTranslationChannel(hips, Keys(t => new Numerics.Vector3(0, MathF.Abs(MathF.Sin(t)), 0)));
        // Five limbs of eight bones.
        for (var i = 0; i < BoneCount; i++)
        {
            // Bones 0, 8, 16 and so on hang from the hips, and each other bone hangs from the node
            // made just before it, so bone 9 is a child of bone 8.
            var bone = (i % 8 == 0 ? hips : model.LogicalNodes[^1]).CreateNode($"Bone{i}");
            bone.LocalTransform = new AffineTransform(null, null, Numerics.Vector3.UnitY);
            var reach = 0.1f + i * 0.01f;
            walk.CreateRotationChannel(bone, Keys(t => Numerics.Quaternion.CreateFromAxisAngle(Numerics.Vector3.UnitX, MathF.Sin(t) * reach)));
        }
        model.SaveGLB(path);
    }

    /// <summary>
    /// Makes 31 keys from 0 to 1 second while the argument goes once round the circle: key 15 lies
    /// at 0.5 seconds and gets half a turn. The sines end where they began, so the looped clip has
    /// no jump.
    /// </summary>
    private static Dictionary<float, T> Keys<T>(Func<float, T> value) =>
        Enumerable.Range(0, 31).ToDictionary(i => i / 30f, i => value(i / 30f * MathF.Tau));
}
