using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;

namespace Vornak.Engine.Platform;

/// <summary>
/// Compiles the game's operations beside the loading of the first scene. Otherwise each is compiled when it is first called,
/// and the first explosion of a run makes the picture stand still. Lists and the like have code of their own for each kind
/// of value that they hold: those are found by following the calls.
/// </summary>
public static class Precompiler
{
    const BindingFlags All = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Kinds of tokens that stand for methods of other assemblies and for all generic ones.</summary>
    const int MemberReference = 0x0A, GenericMethod = 0x2B;

    static readonly Dictionary<short, OperandType> operands =
        typeof(OpCodes).GetFields().Select(static field => (OpCode)field.GetValue(null)!).ToDictionary(static code => code.Value, static code => code.OperandType);

    public static void Start(params Assembly[] assemblies) =>
        new Thread(() => Compile([.. assemblies, typeof(nkast.Aether.Physics2D.Dynamics.World).Assembly]))
        {
            IsBackground = true,
            Priority = ThreadPriority.BelowNormal,
            Name = "Precompiler",
        }.Start();

    static void Compile(Assembly[] assemblies)
    {
        Queue<MethodBase> waiting = new(
            from type in assemblies.SelectMany(static assembly => assembly.GetTypes())
            where !type.ContainsGenericParameters
            from method in (MethodBase[])[.. type.GetMethods(All), .. type.GetConstructors(All)]
            where !method.ContainsGenericParameters
            select method);
        HashSet<MethodBase> generics = [];
        while (waiting.TryDequeue(out MethodBase? method))
        {
            if (method.GetMethodBody()?.GetILAsByteArray() is not { } code) continue;
            Type[] ofType = method.DeclaringType?.GenericTypeArguments ?? [], ofMethod = method.IsGenericMethod ? method.GetGenericArguments() : [];
            try
            {
                RuntimeHelpers.PrepareMethod(method.MethodHandle, [.. ofType.Concat(ofMethod).Select(static type => type.TypeHandle)]);
                foreach (int token in Calls(code))
                    if (method.Module.ResolveMethod(token, ofType, ofMethod) is { } called && HasOwnCode(called) && generics.Add(called)) waiting.Enqueue(called);
            }
            // What cannot be compiled ahead is compiled when it is called.
            catch (Exception) { }
        }
    }

    /// <summary>That for references is shared, and comes compiled with the runtime.</summary>
    static bool HasOwnCode(MethodBase method) =>
        !method.ContainsGenericParameters
        && ((method.DeclaringType?.GenericTypeArguments ?? []).Any(static type => type.IsValueType)
            || method.IsGenericMethod && method.GetGenericArguments().Any(static type => type.IsValueType));

    static List<int> Calls(byte[] code)
    {
        List<int> tokens = [];
        for (int at = 0; at < code.Length;)
        {
            short operation = code[at++];
            if (operation == 0xFE) operation = (short)(0xFE00 | code[at++]);
            OperandType operand = operands[operation];
            if (operand == OperandType.InlineMethod && code[at + 3] is MemberReference or GenericMethod) tokens.Add(BitConverter.ToInt32(code, at));
            at += operand switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
        }
        return tokens;
    }
}
