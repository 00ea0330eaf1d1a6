using System;
using System.Linq;
using Quarn.Modular;

namespace Brimhold.Bench;

/// <summary>What a core adds to each frame for its modules, against a plain loop of virtual calls over as many classes.</summary>
public static class ModulesBench
{
    private const int Modules = 200;
    private const int Frames = 1000;

    private static float sum;

    public static void Run()
    {
        var core = new Core();
        foreach (var type in Classes(typeof(Module<,>)))
            core.AddModule((IModule)Activator.CreateInstance(type)!);
        core.Start();
        var plain = Classes(typeof(Plain<,>)).Select(t => (Plain)Activator.CreateInstance(t)!).ToArray();
        Measure.Ratio($"Update of {Modules} modules, {Frames} frames", () =>
        {
            for (var i = 0; i < Frames; i++)
                core.Update(0.01f);
        }, () =>
        {
            for (var i = 0; i < Frames; i++)
            {
                foreach (var unit in plain)
                    unit.Update(0.01f);
            }
        });
    }

    /// <summary>As many different classes as there are modules: a core holds one module of each.</summary>
    private static Type[] Classes(Type generic)
    {
        Type[] marks =
        [
            typeof(byte), typeof(sbyte), typeof(short), typeof(ushort), typeof(int), typeof(uint), typeof(long), typeof(ulong),
            typeof(float), typeof(double), typeof(char), typeof(bool), typeof(decimal), typeof(DateTime), typeof(Guid),
        ];
        return marks.SelectMany(_ => marks, (a, b) => generic.MakeGenericType(a, b)).Take(Modules).ToArray();
    }

    private sealed class Module<A, B> : UpdateModule
    {
        protected override void OnUpdate(float deltaTime) => sum += deltaTime;
    }

    private abstract class Plain
    {
        public abstract void Update(float deltaTime);
    }

    private sealed class Plain<A, B> : Plain
    {
        public override void Update(float deltaTime) => sum += deltaTime;
    }
}
