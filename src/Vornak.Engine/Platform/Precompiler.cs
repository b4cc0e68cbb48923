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

    /// <summary>Kinds of tokens that stand for members of other assemblies and of all generic types, and for generic methods.</summary>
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

    internal static void Compile(Assembly[] assemblies)
    {
        Queue<MethodBase> waiting = new(
            from type in assemblies.SelectMany(static assembly => assembly.GetTypes())
            where !type.ContainsGenericParameters
            from method in (MethodBase[])[.. type.GetMethods(All), .. type.GetConstructors(All)]
            where !method.ContainsGenericParameters
            select method);
        HashSet<MethodBase> generics = [];
        // Generic code for references is shared. The runtime's own comes compiled with it.
        bool HasOwnCode(MethodBase method) => !method.ContainsGenericParameters && (assemblies.Contains(method.Module.Assembly) || IsForValues(method));
        while (waiting.TryDequeue(out MethodBase? method))
        {
            if (method.GetMethodBody()?.GetILAsByteArray() is not { } code) continue;
            Type[] ofType = method.DeclaringType?.GenericTypeArguments ?? [], ofMethod = method.IsGenericMethod ? method.GetGenericArguments() : [];
            try
            {
                // Operations that are called through an interface would be passed over before they have an address.
                method.MethodHandle.GetFunctionPointer();
                RuntimeHelpers.PrepareMethod(method.MethodHandle, [.. ofType.Concat(ofMethod).Select(static type => type.TypeHandle)]);
                foreach (int token in Mentions(code))
                    if (CodeBehind(method.Module.ResolveMember(token, ofType, ofMethod)) is { } called && HasOwnCode(called) && generics.Add(called)) waiting.Enqueue(called);
            }
            // What cannot be compiled ahead is compiled when it is called.
            catch (Exception) { }
        }
    }

    /// <summary>Whoever first uses a static field waits for the initialisation of its type.</summary>
    static MethodBase? CodeBehind(MemberInfo? mentioned) => mentioned as MethodBase ?? mentioned?.DeclaringType?.TypeInitializer;

    static bool IsForValues(MethodBase method) =>
        (method.DeclaringType?.GenericTypeArguments ?? []).Any(static type => type.IsValueType)
        || method.IsGenericMethod && method.GetGenericArguments().Any(static type => type.IsValueType);

    /// <summary>Methods and fields.</summary>
    static List<int> Mentions(byte[] code)
    {
        List<int> tokens = [];
        for (int at = 0; at < code.Length;)
        {
            short operation = code[at++];
            if (operation == 0xFE) operation = (short)(0xFE00 | code[at++]);
            OperandType operand = operands[operation];
            if (operand is OperandType.InlineMethod or OperandType.InlineField && code[at + 3] is MemberReference or GenericMethod) tokens.Add(BitConverter.ToInt32(code, at));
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
